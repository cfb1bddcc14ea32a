/*
 * Turns text into a SkeletonSource, line by line. The first word of an unindented line selects an
 * entry in a table of member functions, and the indented lines below go to that entry's line
 * reader. Names become indices as they are read, so a bone must stand before the slots and bones
 * that name it; just the first looks of slots wait until the end. Failures gather in the text
 * reader and decide whether a source is returned. The result is moved out, so one object reads one
 * text.
 */
#include "platform/skeleton/SkeletonSourceReader.h"

#include <algorithm>
#include <array>

namespace Skeletal
{

using Self = SkeletonSourceReader;

// A null readLine means that the section takes no indented lines. ReadNothing serves heads that
// have nothing after the section name.
const Self::Section Self::Sections[] = {
    {"drawing", &Self::ReadDrawing, nullptr},         {"outline", &Self::ReadOutline, nullptr},
    {"resolution", &Self::ReadResolution, nullptr},   {"scale", &Self::ReadScale, nullptr},
    {"bones", &Self::ReadNothing, &Self::ReadBone},   {"slots", &Self::ReadNothing, &Self::ReadSlot},
    {"skin", &Self::ReadSkin, &Self::ReadAttachment}, {"animation", &Self::ReadAnimation, &Self::ReadAnimationLine},
};

std::optional<SkeletonSource> SkeletonSourceReader::Read(std::string& error)
{
    while (reader.NextLine())
    {
        if (reader.IsIndented())
        {
            if (section && section->readLine)
                (this->*section->readLine)();
            else
                reader.Fail("this line belongs to no section");
        }
        else
        {
            const std::string_view name = reader.Word();
            section = std::find_if(std::begin(Sections), std::end(Sections),
                                   [&](const Section& each) { return each.name == name; });
            if (section == std::end(Sections))
                reader.Fail("there is no section \"" + std::string(name) + '"');
            else
                (this->*section->readHead)();
        }
        // The line readers stop at the first word they don't know and leave it there, so this one
        // check covers leftovers for all of them.
        reader.ExpectLineEnd();
    }
    // Finish can fail too, so the reader is asked again below.
    if (!reader.HasFailed())
        Finish();
    error = reader.GetError();
    return reader.HasFailed() ? std::nullopt : std::optional(std::move(source));
}

// drawing FILE ...
void SkeletonSourceReader::ReadDrawing()
{
    do
        source.drawings.emplace_back(reader.Word());
    while (!reader.Peek().empty());
}

// NAME [PARENT] [at X Y] [turn DEGREES] [size X [Y]]
void SkeletonSourceReader::ReadBone()
{
    Bone bone;
    bone.name = reader.Word();
    if (source.data.FindBone(bone.name) >= 0)
        reader.Fail("there are two bones \"" + bone.name + '"');
    // The first bone is the root and has no parent word. Later bones name one that is already in
    // the list, so parents precede their children and no bone can be its own parent.
    if (!source.data.bones.empty())
    {
        const std::string_view parent = reader.Word();
        bone.parent = Find(source.data.FindBone(parent), "bone", parent);
    }
    BonePose place;
    ReadPlacement(place);
    // The text has y and rotation with the opposite sign. With a scale of 0.5, "at 10 20 turn 30"
    // is stored as 5, -10 and -30. The scale applies as read so far, so its section has to come
    // before the bones.
    source.data.bones.push_back(std::move(bone));
    source.data.setup.bones.push_back(
        {place.x * source.scale, -place.y * source.scale, -place.rotation, place.scaleX, place.scaleY});
}

// Takes the parts in any order, and a repeated one overwrites the earlier. The first other word
// ends the loop and stays unread, which lets ReadAttachment look for "bends" next.
void SkeletonSourceReader::ReadPlacement(BonePose& place)
{
    while (!reader.HasFailed())
    {
        if (reader.Take("at"))
        {
            place.x = reader.Number();
            place.y = reader.Number();
        }
        else if (reader.Take("turn"))
            place.rotation = reader.Number();
        else if (reader.Take("size"))
        {
            place.scaleX = reader.Number();
            // "size 2" gives 2 and 2, "size 2 3" gives 2 and 3.
            place.scaleY = reader.IsNumberNext() ? reader.Number() : place.scaleX;
        }
        else
            return;
    }
}

// NAME BONE [= LOOK] [additive|multiply|screen] [colour R G B A] [dark R G B]
void SkeletonSourceReader::ReadSlot()
{
    Slot slot;
    slot.name = reader.Word();
    const std::string_view bone = reader.Word();
    slot.bone = Find(source.data.FindBone(bone), "bone", bone);
    // Looks come into being in the skins, so only the name is kept here, at the slot's own index,
    // for Finish to look up.
    firstLooks.emplace_back(reader.Take("=") ? reader.Word() : slot.name);

    constexpr std::array<std::pair<std::string_view, BlendMode>, 3> Blends = {
        {{"additive", BlendMode::Additive}, {"multiply", BlendMode::Multiply}, {"screen", BlendMode::Screen}}};
    for (auto [word, blend] : Blends)
        if (reader.Take(word))
            slot.blend = blend;
    SlotPose pose;
    if (reader.Take("colour"))
        for (float* value : {&pose.colour.red, &pose.colour.green, &pose.colour.blue, &pose.colour.alpha})
            *value = reader.Number();
    // The first element of the list creates the optional colour. Braced lists are evaluated from
    // left to right, so the other two pointers find it in place.
    if (reader.Take("dark"))
        for (float* value : {&slot.dark.emplace().red, &slot.dark->green, &slot.dark->blue})
            *value = reader.Number();
    // The size before the push is the new slot's index, so slots are first drawn in the order of
    // the text.
    source.data.setup.drawOrder.push_back(uint16_t(source.data.slots.size()));
    source.data.slots.push_back(std::move(slot));
    source.data.setup.slots.push_back(pose);
}

void SkeletonSourceReader::ReadSkin()
{
    Skin skin;
    skin.name = reader.Word();
    if (source.data.skins.empty() && skin.name != "default")
        reader.Fail("the first skin is called default");
    // Each skin has one entry for every look in data.looks, and -1 marks a look that this skin
    // hasn't set. ReadAttachment extends the lists when it adds a look.
    skin.attachments.assign(source.data.looks.size(), -1);
    source.data.skins.push_back(std::move(skin));
}

// SLOT [LOOK] = PART|nothing|polygon [placement] [bends BONE ... [grid COLUMNS ROWS]]
void SkeletonSourceReader::ReadAttachment()
{
    SkeletonData& data = source.data;
    const std::string_view slotName = reader.Word();
    const int slot = Find(data.FindSlot(slotName), "slot", slotName);
    const std::string_view name = reader.Peek() == "=" ? slotName : reader.Word();
    if (!reader.Take("="))
        reader.Fail("expected =");
    int look = data.FindLook(slot, name);
    // A new look lengthens all skins, not just the current one. With 3 looks it gets index 3, and
    // each list grows to 4 entries.
    if (look < 0)
    {
        look = int(data.looks.size());
        data.looks.push_back({slot, std::string(name)});
        for (Skin& skin : data.skins)
            skin.attachments.push_back(-1);
    }
    // Taken after the lists have grown, because push_back may move their elements. If a skin sets
    // a look twice, the later line wins.
    int& place = data.skins.back().attachments[size_t(look)];
    if (reader.Take("nothing"))
    {
        place = Skin::NoAttachment;
        return;
    }
    place = int(data.attachments.size());

    Attachment attachment;
    SkeletonSource::Placement placement;
    placement.slot = slot;
    placement.line = reader.GetLineNumber();
    if (reader.Take("polygon"))
        ReadPolygon(attachment);
    else
    {
        attachment.part = reader.Word();
        ReadPlacement(placement.place);
        if (reader.Take("bends"))
        {
            attachment.kind = Attachment::Kind::Mesh;
            ReadBones(placement.bones);
            const bool hasGrid = reader.Take("grid");
            // "grid 0 50" becomes 1 by 32.
            placement.columns = hasGrid ? std::clamp(int(reader.Number()), 1, 32) : 2;
            placement.rows = hasGrid ? std::clamp(int(reader.Number()), 1, 32) : 8;
        }
    }
    // Both lists grow together, so an attachment and its placement share an index. Polygons get a
    // placement as well for this reason.
    data.attachments.push_back(std::move(attachment));
    source.placements.push_back(std::move(placement));
}

// polygon X Y X Y X Y ... until SLOT
void SkeletonSourceReader::ReadPolygon(Attachment& polygon)
{
    polygon.kind = Attachment::Kind::Clipping;
    while (reader.IsNumberNext())
    {
        const float x = reader.Number(), y = reader.Number();
        polygon.vertices.push_back({x * source.scale, -y * source.scale});
    }
    if (!reader.Take("until"))
        reader.Fail("a polygon ends with \"until\" and the last slot that it clips");
    const std::string_view last = reader.Word();
    polygon.lastClipped = Find(source.data.FindSlot(last), "slot", last);
}

// All bone names that follow
void SkeletonSourceReader::ReadBones(std::vector<int>& bones)
{
    // Peeks before taking the word, so that "grid" or whatever else follows the bones is left for
    // the caller.
    for (int bone = 0; (bone = source.data.FindBone(reader.Peek())) >= 0; reader.Word())
        bones.push_back(bone);
    if (bones.empty())
        reader.Fail("expected the name of a bone");
}

// Returns 0 after a failure, so callers can carry on with an index that isn't negative. The
// recorded failure keeps the result from being returned.
int SkeletonSourceReader::Find(int index, std::string_view kind, std::string_view name)
{
    if (index < 0)
        reader.Fail("there is no " + std::string(kind) + " \"" + std::string(name) + '"');
    return std::max(index, 0);
}

void SkeletonSourceReader::Finish()
{
    SkeletonData& data = source.data;
    if (data.bones.empty())
        reader.Fail("the skeleton has no bones");
    // A slot whose first look appears in no skin gets FindLook's negative result, without a
    // failure.
    for (size_t slot = 0; slot < data.slots.size(); ++slot)
        data.setup.slots[slot].look = data.FindLook(int(slot), firstLooks[slot]);
}

}
