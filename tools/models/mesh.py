"""Low-poly meshes in flat colours, and the files that the game reads them from: glTF and the engine's own formats.

x points to the right, y up, and z towards the viewer. A mesh is a list of triangles: three corners, and a colour or one
for each corner. "#3b7389" is opaque, "#3b738980" half transparent.
"""
import json
import math
import operator
import struct


def rgba(colour):
    return tuple(int((colour + "ff")[i:i + 2], 16) / 255 for i in (1, 3, 5, 7))


def corner_colours(colour):
    return [rgba(one) for one in ([colour] * 3 if isinstance(colour, str) else colour)]


def subtract(a, b):
    return tuple(p - q for p, q in zip(a, b))


def cross(a, b):
    return (a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0])


def unit(a):
    length = math.sqrt(sum(p * p for p in a)) or 1
    return tuple(p / length for p in a)


def rounded(corner):
    return tuple(round(part, 4) for part in corner)


class Mesh:
    def __init__(self, triangles=()):
        self.triangles = list(triangles)

    def __add__(self, other):
        return Mesh(self.triangles + other.triangles)

    def corners(self):
        """Position, normal and colour of each corner. Normals are smooth between faces at flat angles."""
        normals = [unit(cross(subtract(c[1], c[0]), subtract(c[2], c[0]))) for c, _ in self.triangles]
        around = {}
        for (corners, _), normal in zip(self.triangles, normals):
            for corner in corners:
                around.setdefault(rounded(corner), []).append(normal)
        for (corners, colour), normal in zip(self.triangles, normals):
            for corner, seen in zip(corners, corner_colours(colour)):
                near = [n for n in around[rounded(corner)] if sum(map(operator.mul, n, normal)) > 0.6]
                yield corner, unit(tuple(map(sum, zip(*near))) if near else normal), seen

    def shaded(self, amount):
        """Darkens the side that faces away from the light, for models that the game doesn't light."""
        def shade(corners, colour):
            normal = unit(cross(subtract(corners[1], corners[0]), subtract(corners[2], corners[0])))
            light = 1 - amount if normal[0] < -0.5 * math.hypot(normal[0], normal[2]) else 1
            return ["#" + "".join(f"{round(int(one[i:i + 2], 16) * light):02x}" for i in (1, 3, 5))
                    for one in ([colour] * 3 if isinstance(colour, str) else colour)]
        return Mesh((corners, shade(corners, colour)) for corners, colour in self.triangles)

    def moved(self, x=0, y=0, z=0, scale=1):
        return Mesh((tuple((p[0] * scale + x, p[1] * scale + y, p[2] * scale + z) for p in corners), colour)
                    for corners, colour in self.triangles)

    def outline(self, width, colour):
        """The same mesh, enlarged by the line's width and turned inside out, so that only its rim is visible."""
        normals = {}
        for corners, _ in self.triangles:
            normal = unit(cross(subtract(corners[1], corners[0]), subtract(corners[2], corners[0])))
            for corner in corners:
                key = rounded(corner)
                normals[key] = tuple(p + q for p, q in zip(normals.get(key, (0, 0, 0)), normal))

        def push(corner):
            normal = unit(normals[rounded(corner)])
            return tuple(p + n * width for p, n in zip(corner, normal))
        return Mesh(((push(c[0]), push(c[2]), push(c[1])), colour) for c, _ in self.triangles)


def quad(a, b, c, d, colour):
    p, q, r, s = [colour] * 4 if isinstance(colour, str) else colour
    return Mesh([((a, b, c), (p, q, r)), ((a, c, d), (p, r, s))])


def box(x, y, z, width, height, depth, colour):
    """x, y and z are its centre."""
    left, right, low, high = x - width / 2, x + width / 2, y - height / 2, y + height / 2
    back, front = z - depth / 2, z + depth / 2
    a, b, c, d = (left, low, front), (right, low, front), (right, high, front), (left, high, front)
    e, f, g, h = (left, low, back), (right, low, back), (right, high, back), (left, high, back)
    return (quad(a, b, c, d, colour) + quad(f, e, h, g, colour) + quad(e, a, d, h, colour)
            + quad(b, f, g, c, colour) + quad(d, c, g, h, colour) + quad(e, f, b, a, colour))


def lathe(profile, sides=10):
    """Rotates a profile around the y axis: (radius, height, colour of the next part), from bottom to top."""
    def ring(radius, height):
        return [(radius * math.sin(2 * math.pi * i / sides), height, radius * math.cos(2 * math.pi * i / sides))
                for i in range(sides)]
    mesh = Mesh()
    for (r0, y0, colour), (r1, y1, _) in zip(profile, profile[1:]):
        low, high = ring(r0, y0), ring(r1, y1)
        for i in range(sides):
            j = (i + 1) % sides
            if r0 > 0:
                mesh.triangles.append(((low[i], low[j], high[j]), colour))
            if r1 > 0:
                mesh.triangles.append(((low[i], high[j], high[i]), colour))
    return mesh


def disc(x, y, z, radius, colour, sides=12, is_level=False):
    """Faces the viewer; with is_level, it faces down."""
    def corner(i):
        a, b = radius * math.cos(2 * math.pi * i / sides), radius * math.sin(2 * math.pi * i / sides)
        return (x + a, y, z + b) if is_level else (x + a, y + b, z)
    return Mesh((((x, y, z), corner(i), corner(i + 1)), colour) for i in range(sides))


def ball(x, y, z, width, height, colour, sides=16, rings=8):
    """Slightly boxy, like a pebble. x, y and z are its centre."""
    def ring(i):
        angle = math.pi * i / rings
        up = -math.copysign(abs(math.cos(angle)) ** 0.9, math.cos(angle))
        return width / 2 * math.sin(angle) ** 0.7, height / 2 * up, colour
    return lathe([(0, -height / 2, colour), *map(ring, range(1, rings)), (0, height / 2, colour)], sides).moved(x, y, z)


# glTF

def to_light(value):
    """Converts a screen's colour value to linear light."""
    return value / 12.92 if value <= 0.04045 else ((value + 0.055) / 1.055) ** 2.4


class GltfWriter:
    def __init__(self):
        self.bytes = bytearray()
        self.gltf = {"asset": {"version": "2.0", "generator": "tools/models"}, "scene": 0,
                     "scenes": [{"nodes": []}], "nodes": [], "buffers": [], "bufferViews": [], "accessors": []}

    def numbers(self, values, kind, form="f"):
        size = {"SCALAR": 1, "VEC3": 3, "VEC4": 4}[kind]
        packed = struct.pack(f"<{len(values)}{form}", *values)
        view = {"buffer": 0, "byteOffset": len(self.bytes), "byteLength": len(packed)}
        accessor = {"bufferView": len(self.gltf["bufferViews"]), "componentType": {"f": 5126, "H": 5123}[form],
                    "type": kind, "count": len(values) // size}
        if values:
            accessor["min"] = [min(values[i::size]) for i in range(size)]
            accessor["max"] = [max(values[i::size]) for i in range(size)]
        self.bytes += packed + bytes(-len(packed) % 4)
        # Readers compare these with the rounded numbers.
        for limit in ("min", "max"):
            if limit in accessor:
                accessor[limit] = [struct.unpack(f"<{form}", struct.pack(f"<{form}", v))[0] for v in accessor[limit]]
        self.gltf["bufferViews"].append(view)
        self.gltf["accessors"].append(accessor)
        return len(self.gltf["accessors"]) - 1

    def node(self, name, **members):
        self.gltf["nodes"].append({"name": name, **members})
        self.gltf["scenes"][0]["nodes"].append(len(self.gltf["nodes"]) - 1)
        return len(self.gltf["nodes"]) - 1

    def mesh(self, name, mesh, is_lit=True, **members):
        vertices = {}  # with their indices
        indices = [vertices.setdefault((*place, *normal, *map(to_light, colour[:3]), colour[3]), len(vertices))
                   for place, normal, colour in mesh.corners()]
        positions, normals, colours = ([part for vertex in vertices for part in vertex[first:last]]
                                       for first, last in ((0, 3), (3, 6), (6, 10)))
        material = {"name": "lit" if is_lit else "flat", "pbrMetallicRoughness": {"metallicFactor": 0}}
        if any(opacity < 1 for opacity in colours[3::4]):
            material["name"] += " glass"
            material["alphaMode"] = "BLEND"
        if not is_lit:
            material["extensions"] = {"KHR_materials_unlit": {}}
            self.gltf["extensionsUsed"] = ["KHR_materials_unlit"]
        materials = self.gltf.setdefault("materials", [])
        if material not in materials:
            materials.append(material)
        attributes = {"POSITION": self.numbers(positions, "VEC3"), "NORMAL": self.numbers(normals, "VEC3"),
                      "COLOR_0": self.numbers(colours, "VEC4")}
        meshes = self.gltf.setdefault("meshes", [])
        primitive = {"attributes": attributes, "indices": self.numbers(indices, "SCALAR", "H"),
                     "material": materials.index(material)}
        meshes.append({"name": name, "primitives": [primitive]})
        return self.node(name, mesh=len(meshes) - 1, **members)

    def animation(self, name, node, times, extras=None, **tracks):
        """Each track has a "translation", "rotation" or "scale" for every time."""
        clip = {"name": name, "extras": extras or {}, "samplers": [], "channels": []}
        for path, values in tracks.items():
            clip["channels"].append({"sampler": len(clip["samplers"]), "target": {"node": node, "path": path}})
            clip["samplers"].append({"input": self.numbers(times, "SCALAR"),
                                     "output": self.numbers([part for value in values for part in value],
                                                            "VEC4" if path == "rotation" else "VEC3")})
        self.gltf.setdefault("animations", []).append(clip)

    def camera(self, name, field_of_view, nearest, farthest, **members):
        cameras = self.gltf.setdefault("cameras", [])
        cameras.append({"type": "perspective", "perspective": {"yfov": field_of_view, "znear": nearest,
                                                               "zfar": farthest}})
        return self.node(name, camera=len(cameras) - 1, **members)

    def write(self, path):
        name = path.rsplit("/", 1)[-1]
        if self.bytes:
            self.gltf["buffers"] = [{"uri": f"{name}.bin", "byteLength": len(self.bytes)}]
            with open(f"{path}.bin", "wb") as file:
                file.write(self.bytes)
        for key in ("buffers", "bufferViews", "accessors"):
            if not self.gltf[key]:
                del self.gltf[key]
        with open(f"{path}.gltf", "w", encoding="utf-8") as file:
            json.dump(self.gltf, file, separators=(",", ":"))
            file.write("\n")


# The engine's own formats: keywords with their values

def text(value):
    return struct.pack("<I", len(value)) + value.encode() + b"\0"


def floats(*values):
    return struct.pack(f"<{len(values)}f", *values)


def matrix(place=(0, 0, 0)):
    return floats(1, 0, 0, 0, 1, 0, 0, 0, 1, *place)


def write_meshes(path, meshes, bones=()):
    """(name, mesh, is lit, bone) for each mesh; (name, parent, pivot) for each bone."""
    data = text("TessarineMesh") + text("Version") + floats(2 if bones else 1)
    for name, mesh, is_lit, bone in meshes:
        data += text("Name") + text(name)
        data += text("selfilluminationlevel") + floats(0 if is_lit else 100)
        data += text("verts") + floats(3 * len(mesh.triangles), 0)
        for place, normal, colour in mesh.corners():
            data += floats(*place, *normal, 0, 0, *colour)
        if bones:
            number = 1 + [known[0] for known in bones].index(bone)
            count = 3 * len(mesh.triangles)
            data += text("SKINMODIFIER") + struct.pack("<I", count)
            data += (struct.pack("<II", 1, number) + floats(1)) * count
    if bones:
        data += text("BONES") + floats(len(bones))
        for name, parent, pivot in bones:
            data += text(name) + text(parent) + matrix(pivot) + matrix(tuple(-p for p in pivot))
    with open(path, "wb") as file:
        file.write(data)


def multiply(a, b):
    """The rotation a followed by b, as quaternions"""
    ax, ay, az, aw = a
    bx, by, bz, bw = b
    return (bw * ax + bx * aw + by * az - bz * ay, bw * ay - bx * az + by * aw + bz * ax,
            bw * az + bx * ay - by * ax + bz * aw, bw * aw - bx * ax - by * ay - bz * az)


def write_animation(path, bones, frames):
    """For each frame and bone: its rotation around x, y and z, and its offset"""
    data = text("TessarineAnimData") + text("Version") + floats(1)
    data += text("Bones") + struct.pack("<II", len(bones), 0)
    for name, parent, _ in bones:
        data += text(name) + text(parent)
    data += text("FrameCount") + struct.pack("<I", len(frames))
    pivots = {name: pivot for name, _, pivot in bones}
    for frame in frames:
        for (_, parent, pivot), (angles, shift) in zip(bones, frame):
            place = subtract(pivot, pivots.get(parent, (0, 0, 0)))
            turn = (0, 0, 0, 1)
            for axis, angle in enumerate(angles):
                x, y, z = (math.sin(angle / 2) * (i == axis) for i in range(3))
                turn = multiply(turn, (x, y, z, math.cos(angle / 2)))
            x, y, z, w = turn
            data += floats(-x, -y, -z, w, 1, 1, 1, *(p + s for p, s in zip(place, shift)))
    with open(path, "wb") as file:
        file.write(data)
