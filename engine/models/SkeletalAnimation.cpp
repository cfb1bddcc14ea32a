/*
 * Reads an animation record by record and converts bone keys from and to matrices. A broken rule
 * marks the shared binary reader as failed, which ends the loops and makes the load return null.
 * Bones have to precede the frames in the data, because the frame reader takes the number of keys
 * per frame from the bone list. Keys are stored as indices into lists of distinct values, and
 * GetKey looks them up again.
 */
#include "engine/models/SkeletalAnimation.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/models/MeshText.h"
#include "engine/models/SkinnedModel.h"

#include <cmath>

namespace Tavrel
{
class SkeletalAnimationReader
{
public:
    SkeletalAnimationReader(std::span<const std::byte> bytes, SkeletalAnimation& animation)
        : reader(bytes), animation(animation)
    {
    }

    bool Read()
    {
        // Up to four bytes left over at the end are ignored and don't count as damage.
        constexpr size_t MinTokenSize = 5;
        while (reader.GetLeft() >= MinTokenSize && !reader.HasFailed())
            ReadRecord(ReadMeshKeyword(reader));
        return !reader.HasFailed();
    }

private:
    // An unknown keyword fails the whole read, since nothing tells how many bytes to skip to reach
    // the next record.
    void ReadRecord(const AsciiString& keyword)
    {
        const auto is = [&](const char* name) { return EqualsNoCase(keyword, name); };
        if (is("Version"))
            Expect(reader.ReadFloat() == 1);
        else if (is("Compressed"))
            reader.ReadFloat();
        else if (is("MaterialAnim"))
            ReadMaterials();
        else if (is("Bones"))
            ReadBones();
        else if (is("FrameCount"))
            ReadFrames();
        else
            Expect(is("TessarineAnimData"));
    }

    // This only sets the reader's state and doesn't leave the caller, so callers check HasFailed
    // before they rely on a count.
    void Expect(bool isGood)
    {
        if (!isGood)
            reader.Fail();
    }

    // Each frame contains only changes from the previous one.
    void ReadMaterials()
    {
        const uint32_t trackCount = reader.ReadU32();
        const uint32_t frameCount = reader.ReadU32();
        constexpr uint64_t MinFrameSize = 16;
        // The product is made in 64 bits: 65536 tracks of 65536 frames would wrap to 0 in 32 bits
        // and pass.
        Expect(uint64_t(trackCount) * frameCount <= reader.GetLeft() / MinFrameSize);
        // With zero frames the check above accepts any number of tracks, so this return must come
        // before the list is allocated.
        if (reader.HasFailed() || frameCount == 0)
            return;
        animation.materialTracks.assign(trackCount, {});
        for (SkeletalAnimation::MaterialTrack& track : animation.materialTracks)
            for (uint32_t i = 0; i < frameCount && !reader.HasFailed(); ++i)
            {
                ReadMeshText(reader);
                // Each frame is stored as a complete material, so a frame can be used without
                // replaying those before it. The comparison below needs the previous frame to be
                // still the last in the list, so the new one is added after it.
                MeshMaterial material = i == 0 ? MeshMaterial() : track.frames.back();
                material.ReadModifiers(reader);
                if (i == 0)
                    track.name = material.name;
                else
                    track.changes |= material != track.frames.back();
                track.frames.push_back(std::move(material));
            }
    }

    void ReadBones()
    {
        constexpr size_t MinBoneSize = 10;
        const uint32_t count = reader.ReadU32();
        reader.Skip(4);
        // The check bounds the loop below, which doesn't look for failures itself. With 95 bytes
        // left, a count of 10 is refused, as only 9 bones can fit.
        Expect(count <= reader.GetLeft() / MinBoneSize);
        if (reader.HasFailed())
            return;
        std::vector<SkeletalAnimation::Bone>& bones = animation.bones;
        // The root isn't in the data. It takes index 0, so the bones that are read start at 1 and
        // can name it as their parent.
        bones.assign(1, {SkinnedModel::SceneRoot, SkinnedModel::SceneRoot});
        for (uint32_t i = 0; i < count; ++i)
        {
            SkeletalAnimation::Bone& bone = bones.emplace_back();
            bone.name = ReadMeshText(reader);
            bone.parent = ReadMeshText(reader);
        }
        // Each bone but the root needs a parent in the list. The bone itself is excluded by
        // address, so it can't serve as its own parent.
        for (size_t i = 1; i < bones.size(); ++i)
            Expect(std::any_of(bones.begin(), bones.end(),
                               [&](const SkeletalAnimation::Bone& other)
                               { return &other != &bones[i] && other.name == bones[i].parent; }));
    }

    void ReadFrames()
    {
        constexpr uint64_t KeySize = 40;
        const uint32_t count = reader.ReadU32();
        const size_t boneCount = animation.bones.size();
        // The root has no keys in the data. A key is ten floats, four for rotation and three each
        // for scale and translation, so 100 frames of 20 moving bones need 80000 bytes.
        if (boneCount > 1)
            Expect(uint64_t(count) * (boneCount - 1) <= reader.GetLeft() / KeySize);
        Expect(count <= INT32_MAX &&
               (boneCount > 1 || count <= UINT16_MAX)); // without bones there are no bytes to check the count against
        if (reader.HasFailed())
            return;
        animation.frameCount = int(count);
        // The root gets tracks too, which stay empty, so that bone indices and track indices
        // agree.
        animation.tracks.assign(boneCount, {});
        if (boneCount < 2)
            return;
        for (uint32_t frame = 0; frame < count && !reader.HasFailed(); ++frame)
            for (size_t bone = 1; bone < boneCount; ++bone)
            {
                SkeletalAnimation::BoneTracks& tracks = animation.tracks[bone];
                // The reads follow the order of the data: axis, fourth component, scale,
                // translation.
                const Vector3 axis = ReadMeshVector(reader);
                AddValue(tracks.rotations, {axis.x, axis.y, axis.z, ReadMeshFloat(reader)});
                AddValue(tracks.scales, ReadMeshVector(reader));
                AddValue(tracks.translations, ReadMeshVector(reader));
            }
    }

    // Compares each component by itself, not the distance.
    static bool IsNear(Vector3 a, Vector3 b)
    {
        constexpr float Tolerance = 1e-4f;
        const Vector3 difference = a - b;
        return std::abs(difference.x) <= Tolerance && std::abs(difference.y) <= Tolerance &&
               std::abs(difference.z) <= Tolerance;
    }
    static bool IsNear(Vector4 a, Vector4 b)
    {
        return IsNear(Vector3{a.x, a.y, a.z}, {b.x, b.y, b.z}) && IsNear(Vector3{a.w, 0, 0}, {b.w, 0, 0});
    }

    // Searches backwards from the newest value and stores the index of a near one, or appends.
    // Since the comparison is with stored values and not with the previous frame, small steps
    // can't add up to a large error.
    template <typename T>
    void AddValue(SkeletalAnimation::Track<T>& track, const T& value)
    {
        constexpr size_t MaxCompared = 512; // duplicates are usually close to each other
        const size_t count = track.values.size();
        const size_t last = count > MaxCompared ? count - MaxCompared : 0;
        // Being one above the index, it can reach `last` without going below zero, and that means
        // nothing was found. With 600 values, `last` is 88 and indices 599 to 88 are compared.
        size_t place = count; // index + 1
        while (place > last && !IsNear(track.values[place - 1], value))
            --place;
        if (place == last)
        {
            track.values.push_back(value);
            place = track.values.size();
        }
        // The largest index that fits is 65535, so `place` may be 65536. Beyond that the next line
        // stores a wrapped index, but the failed read discards the animation.
        Expect(place <= size_t(UINT16_MAX) + 1);
        track.frames.push_back(uint16_t(place - 1));
    }

    BinaryReader reader;
    SkeletalAnimation& animation;
};

SmartPtr<SkeletalAnimation> SkeletalAnimation::Read(const AsciiString& path)
{
    const std::optional<FileBytes> bytes = FileSystem::GetInstance().Load(path);
    if (!bytes)
        return nullptr;
    const auto animation = MakeSmart<SkeletalAnimation>();
    animation->path = path;
    if (SkeletalAnimationReader(*bytes, *animation).Read())
        return animation;
    LogOnce("{0}: this isn't a skeletal animation, or it's damaged", path);
    return nullptr;
}

BoneKey BoneKey::FromMatrix(const Matrix44& matrix)
{
    const float* m = matrix.m;
    const Vector3 rows[] = {{m[0], m[1], m[2]}, {m[4], m[5], m[6]}, {m[8], m[9], m[10]}};
    // A negative determinant means a mirrored matrix, which no rotation can express, so the x
    // scale takes the sign. Rows (-2,0,0), (0,1,0), (0,0,1) give the scale (-2,1,1) and no
    // rotation.
    const bool isMirrored = rows[0].Cross(rows[1]).Dot(rows[2]) < 0;
    BoneKey key;
    key.translation = {m[12], m[13], m[14]};
    key.scale = {rows[0].Length() * (isMirrored ? -1.0f : 1.0f), rows[1].Length(), rows[2].Length()};
    float r[3][3] = {};
    // A row of zero length stays zero here instead of being divided by zero.
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3 && key.scale[i] != 0; ++j)
            r[i][j] = rows[i][j] / key.scale[i];

    // Each row is the rotation times four times one of its components. The largest component gives the most exact
    // result.
    const Vector4 candidates[] = {
        {1 + r[0][0] - r[1][1] - r[2][2], r[0][1] + r[1][0], r[0][2] + r[2][0], r[2][1] - r[1][2]},
        {r[0][1] + r[1][0], 1 - r[0][0] + r[1][1] - r[2][2], r[1][2] + r[2][1], r[0][2] - r[2][0]},
        {r[0][2] + r[2][0], r[1][2] + r[2][1], 1 - r[0][0] - r[1][1] + r[2][2], r[1][0] - r[0][1]},
        {r[2][1] - r[1][2], r[0][2] - r[2][0], r[1][0] - r[0][1], 1 + r[0][0] + r[1][1] + r[2][2]}};
    int largest = 0;
    for (int i = 1; i < 4; ++i)
        if (candidates[i][i] > candidates[largest][largest])
            largest = i;
    const Vector4 q = candidates[largest];
    // Normalising removes the common factor. Without rotation, the last candidate is (0,0,0,4) and
    // becomes (0,0,0,1).
    const float length = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
    if (length > 0)
        key.rotation = q * (1 / length);
    return key;
}

// Applies scale, then rotation, then translation to row vectors. With z = w = 0.7071 the first row
// is (0,-1,0), so x turns to -y. The fourth column keeps the default matrix's values.
Matrix44 BoneKey::ToMatrix() const
{
    const auto [x, y, z, w] = rotation;
    const Vector3 rows[] = {Vector3{1 - 2 * y * y - 2 * z * z, 2 * x * y - 2 * z * w, 2 * x * z + 2 * y * w} * scale.x,
                            Vector3{2 * x * y + 2 * z * w, 1 - 2 * x * x - 2 * z * z, 2 * y * z - 2 * x * w} * scale.y,
                            Vector3{2 * x * z - 2 * y * w, 2 * y * z + 2 * x * w, 1 - 2 * x * x - 2 * y * y} * scale.z,
                            translation};
    Matrix44 matrix;
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 3; ++column)
            matrix.m[4 * row + column] = rows[row][column];
    return matrix;
}

BoneKey SkeletalAnimation::GetKey(size_t bone, int frame) const
{
    // A negative frame becomes a huge number in the cast, so it ends here too and gives the
    // default key, as the root does. Checking the rotations is enough, because ReadFrames extends
    // the three tracks together.
    if (bone >= tracks.size() || size_t(frame) >= tracks[bone].rotations.frames.size())
        return {};
    const auto valueAt = [frame](const auto& track) { return track.values[track.frames[size_t(frame)]]; };
    const BoneTracks& own = tracks[bone];
    return {valueAt(own.rotations), valueAt(own.scales), valueAt(own.translations)};
}
}
