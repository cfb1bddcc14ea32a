"""Builds a small figure with an armature in Blender, exports it, and paints the picture that the game has to match.

    blender --background --factory-startup --python tools/models/make_figure.py -- tests/engine/models/figure
"""
import math
import sys

import bpy

FOLDER = sys.argv[sys.argv.index("--") + 1]
SIZE = (256, 128)
FRAME = 10


def add_part(name, place, size, colour, kind="cube"):
    """A part that follows the bone of the same name"""
    if kind == "cube":
        bpy.ops.mesh.primitive_cube_add(size=1, location=place)
    else:
        bpy.ops.mesh.primitive_uv_sphere_add(segments=12, ring_count=8, radius=0.5, location=place)
    part = bpy.context.object
    part.scale = size
    bpy.ops.object.transform_apply(location=True, rotation=False, scale=True)
    material = bpy.data.materials.new(name)
    material.use_nodes = True
    material.use_backface_culling = True
    material.node_tree.nodes["Principled BSDF"].inputs["Base Color"].default_value = (*colour, 1)
    part.data.materials.append(material)
    part.vertex_groups.new(name=name).add(range(len(part.data.vertices)), 1, "REPLACE")
    return part


def soften(part, width):
    """Vertices near the body follow both bones equally."""
    inner = [vertex.index for vertex in part.data.vertices if abs(vertex.co.x) < width]
    part.vertex_groups[0].add(inner, 0.5, "REPLACE")
    part.vertex_groups.new(name="body").add(inner, 0.5, "REPLACE")


def add_bone(armature, name, head, tail, parent=None):
    bone = armature.edit_bones.new(name)
    bone.head, bone.tail = head, tail
    if parent:
        bone.parent = armature.edit_bones[parent]


bpy.ops.object.select_all(action="SELECT")
bpy.ops.object.delete()
scene = bpy.context.scene

parts = [
    add_part("body", (0, 0, 1), (0.8, 0.5, 1.2), (0.05, 0.18, 1.0)),
    add_part("head", (0, 0, 2.1), (1.4, 1.1, 1.0), (1.0, 0.88, 0.73), "sphere"),
    add_part("arm_left", (0.8, 0, 1.3), (0.9, 0.3, 0.3), (1.0, 0.2, 0.03)),
    add_part("arm_right", (-0.8, 0, 1.3), (0.9, 0.3, 0.3), (0.05, 0.62, 0.68)),
]
soften(parts[2], 0.5)
soften(parts[3], 0.5)
bpy.ops.object.select_all(action="DESELECT")
for part in parts:
    part.select_set(True)
bpy.context.view_layer.objects.active = parts[0]
bpy.ops.object.join()
figure = bpy.context.object
figure.name = "figure"

bpy.ops.object.armature_add(location=(0, 0, 0))
rig = bpy.context.object
bpy.ops.object.mode_set(mode="EDIT")
rig.data.edit_bones.remove(rig.data.edit_bones[0])
add_bone(rig.data, "body", (0, 0, 0.4), (0, 0, 1.6))
add_bone(rig.data, "head", (0, 0, 1.6), (0, 0, 2.6), "body")
add_bone(rig.data, "arm_left", (0.4, 0, 1.3), (1.2, 0, 1.3), "body")
add_bone(rig.data, "arm_right", (-0.4, 0, 1.3), (-1.2, 0, 1.3), "body")
bpy.ops.object.mode_set(mode="OBJECT")
figure.parent = rig
figure.modifiers.new("rig", "ARMATURE").object = rig

# Two horns are one mesh, mirrored and stretched; the second one has a parent of its own. A picture covers them.
bpy.ops.mesh.primitive_cone_add(vertices=8, radius1=0.25, depth=0.5, location=(0.45, 0, 2.6), rotation=(0, 0.5, 0.3))
horn = bpy.context.object
horn.name = "horn"
picture = bpy.data.images.new("two colours", 64, 64)
picture.pixels = ([1, 0.8, 0.2, 1] * 8 + [0.55, 0.35, 0.9, 1] * 8) * 256
picture.filepath_raw, picture.file_format = f"{FOLDER}/two colours.png", "PNG"
picture.save()
stripes = bpy.data.materials.new("stripes")
stripes.use_nodes = True
paint = stripes.node_tree.nodes.new("ShaderNodeTexImage")
paint.image, paint.interpolation = picture, "Closest"
stripes.node_tree.links.new(paint.outputs[0], stripes.node_tree.nodes["Principled BSDF"].inputs["Base Color"])
horn.data.materials.append(stripes)
bpy.ops.object.empty_add(location=(-0.45, 0, 2.6))
holder = bpy.context.object
holder.scale = (-1, 1, 1.2)
twin = horn.copy()
twin.location = (0, 0, 0)
twin.parent = holder
scene.collection.objects.link(twin)

turns = {"body": (0, 0.3, 0.2), "head": (0.2, 0.5, 0), "arm_left": (0.9, 0, 0.3), "arm_right": (-0.7, 0.2, 0)}
for name, angles in turns.items():
    bone = rig.pose.bones[name]
    bone.rotation_mode = "XYZ"
    for frame, share in ((0, 0), (20, 2)):
        bone.rotation_euler = [angle * share for angle in angles]
        bone.keyframe_insert("rotation_euler", frame=frame)

bpy.ops.object.camera_add(location=(3.5, -8.8, 3.4), rotation=(math.radians(78), 0, math.radians(21)))
scene.camera = bpy.context.object
scene.render.resolution_x, scene.render.resolution_y = SIZE
scene.frame_start, scene.frame_end = 0, 20

bpy.ops.export_scene.gltf(filepath=f"{FOLDER}/figure.gltf", export_format="GLTF_SEPARATE", export_cameras=True)

# Flat colours, without lights
for material in [*figure.data.materials, stripes]:
    nodes, links = material.node_tree.nodes, material.node_tree.links
    glow = nodes.new("ShaderNodeEmission")
    colour = nodes["Principled BSDF"].inputs["Base Color"]
    glow.inputs["Color"].default_value = colour.default_value
    if colour.links:
        links.new(colour.links[0].from_socket, glow.inputs["Color"])
    links.new(glow.outputs[0], nodes["Material Output"].inputs["Surface"])
scene.world.node_tree.nodes["Background"].inputs["Color"].default_value = (0, 0, 0, 1)
scene.view_settings.view_transform = "Standard"
scene.render.engine = "CYCLES"
scene.cycles.samples = 16
scene.cycles.use_denoising = False
scene.render.filepath = f"{FOLDER}/figure.png"
scene.render.image_settings.color_mode = "RGB"
scene.frame_set(FRAME)
bpy.ops.render.render(write_still=True)
