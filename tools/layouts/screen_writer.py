"""Writes screen files from short scripts; example.py is one.

A raised button takes fifty lines in a screen file; here it is one call. Use a script to start a new screen, then edit
the file: running the script again would overwrite your changes.

x and y are the top left corner, relative to the parent's, in units of the interface. Properties have the same names as
in the files.
"""

from dataclasses import dataclass
from pathlib import Path
from typing import Any
from xml.etree.ElementTree import Element, SubElement
from xml.sax.saxutils import quoteattr

SCREENS = Path(__file__).parents[2] / "content/ui/screens"
COMMON_ATLAS = "art/textures/velloui/atlas_common.atlas"
TABLET = "~4_3_tablet"

INK = (34, 28, 61, 255)  # for texts on a light background


# Phones and tablets


@dataclass(frozen=True)
class PerDevice:
    """A value that differs between phones and tablets: a position, a size, a property, or a track of an animation."""

    phone: Any
    tablet: Any


def for_each_device(function, *values):
    """Calls the function for phones and for tablets. Returns a PerDevice if the results differ."""
    phone = function(*(value.phone if isinstance(value, PerDevice) else value for value in values))
    tablet = function(*(value.tablet if isinstance(value, PerDevice) else value for value in values))
    return phone if phone == tablet else PerDevice(phone, tablet)


def middle(outer, inner):
    """The offset that centres something in something larger."""
    return for_each_device(lambda larger, smaller: (larger - smaller) / 2, outer, inner)


FRAME_WIDTH = PerDevice(692, 480)
FRAME_HEIGHT = PerDevice(320, 360)


# Components


class Component:
    """A component without a position, such as a trigger.

    events has the commands for each event: {"OnTrigger": [("PlayAnimation", "parent", "Appear")]}.
    """

    def __init__(self, type, name, children=(), style=None, prefab=None, events=None, animations=(), **properties):
        self.type = type
        self.name = name
        self.children = children
        self.style = style
        self.prefab = prefab  # the file in content/ui/prefabs that it is a copy of
        self.events = events or {}
        self.animations = animations
        self.properties = properties

    def to_xml(self, parent_corner):
        element = Element("component", type=self.type, Id=self.name)
        if self.style:
            element.set("style", self.style)
        if self.prefab:
            element.set("prefab", self.prefab)
        self._add_contents(element, self._place(parent_corner) | self.properties)
        return element

    def _add_contents(self, element, properties):
        element.extend(_property_to_xml(name, value) for name, value in properties.items() if value is not None)
        element.extend(animation.to_xml() for animation in self.animations)
        element.extend(child.to_xml(self._corner()) for child in self.children)
        element.extend(_event_to_xml(name, commands) for name, commands in self.events.items())

    def _place(self, parent_corner):
        return {}

    def _corner(self):
        """The top left corner, in the coordinates in which the file places the children."""
        return 0, 0


class Visual(Component):
    """A component with a position.

    With is_centred, it scales and rotates around its centre. Its position and its children's then refer to centres in
    the file, but still to top left corners in scripts.
    """

    def __init__(self, type, name, x=0, y=0, width=None, height=None, children=(), is_centred=False, **others):
        super().__init__(type, name, children, **others)
        self.x, self.y = x, y
        self.width, self.height = width, height
        self.is_centred = is_centred

    def _place(self, parent_corner):
        x, y = (
            for_each_device(lambda place, parent, own: place + parent - own, *values)
            for values in zip((self.x, self.y), parent_corner, self._corner())
        )
        position = for_each_device(lambda x, y: (x, y, 0), x, y)
        return {
            "position": None if position == (0, 0, 0) else position,
            "width": self.width,
            "height": self.height,
            "originFromCenter": self.is_centred or None,
        }

    def _corner(self):
        return (middle(0, self.width), middle(0, self.height)) if self.is_centred else (0, 0)


class Screen(Component):
    """A whole file. The comment says what the screen is for."""

    def __init__(self, name, comment, children, **others):
        super().__init__("ComponentScreen", name, children, **others)
        self.comment = comment

    def write(self, folder=SCREENS):
        element = Element("screen", Id=self.name)
        self._add_contents(element, {"inputEnabled": True} | self.properties)
        lines = ['<?xml version="1.0" encoding="utf-8"?>', f"<!-- {self.comment} -->", *_to_lines(element)]
        Path(folder, f"{self.name}.xml").write_text("\n".join(lines) + "\n", encoding="utf-8")


class Animation:
    """Properties that change with time: Animation("Appear", scale=[(0, (0, 0, 1), "EaseOutBack"), (250, (1, 1, 1))]).

    A keyframe has a time in milliseconds, a value, and optionally the curve towards the next one. Commands can run at
    any time: {450: [("InvokeTrigger", "parent.arrived")]}.
    """

    def __init__(self, name, loop=None, events=None, **tracks):
        self.name = name
        self.loop = loop  # number of repetitions, or "forever"
        self.events = events or {}
        self.tracks = tracks

    def to_xml(self):
        tracks = for_each_device(lambda *all_keyframes: dict(zip(self.tracks, all_keyframes)), *self.tracks.values())
        if not isinstance(tracks, PerDevice):
            return self._fill(Element("animation", name=self.name), tracks)
        element = Element("skuAnims", name=self.name)
        self._fill(SubElement(element, "sku", name="~base"), tracks.phone)
        self._fill(SubElement(element, "sku", name=TABLET), tracks.tablet)
        return element

    def _fill(self, element, tracks):
        if self.loop:
            element.set("loop", str(self.loop))
        for time in sorted({keyframe[0] for keyframes in tracks.values() for keyframe in keyframes}):
            together = SubElement(element, "keyframe", timeMillis=str(time))
            for name, keyframes in tracks.items():
                for _, value, *curve in (keyframe for keyframe in keyframes if keyframe[0] == time):
                    change = SubElement(together, "keyframeValue", property=name, value=_to_text(value))
                    if curve:
                        change.set("interpolation", curve[0])
        for time, commands in self.events.items():
            _add_commands(SubElement(element, "keyframeEvent", timeMillis=str(time)), commands)
        return element


# Parts that screens share


def frame(children, **others):
    """The area that every display shows. Larger displays also show what is beyond its edges."""
    return group("frame", 0, 0, FRAME_WIDTH, FRAME_HEIGHT, children, dock="FillKeepAspect", **others)


def group(name, x, y, width, height, children, **others):
    others = {"inputEnabled": True, "clipsChildren": False} | others
    return Visual("ComponentVisual", name, x, y, width, height, children, **others)


def shade():
    """Darkens everything behind a popup and blocks touches there."""
    return Component("ComponentQuad", "shade", prefab="shade")


def picture(name, x, y, width, height, texture, atlas=COMMON_ATLAS, **others):
    return Visual("ComponentTexture", name, x, y, width, height, texture=texture, textureAtlas=atlas, **others)


def panel(name, x, y, width, height, children=(), texture="panel.tex", **others):
    """A background whose corners keep their size. If it is too small for them, set componentscale below 1."""
    others = {"inputEnabled": True, "texture": texture, "textureAtlas": COMMON_ATLAS} | others
    return Visual("ComponentWindow", name, x, y, width, height, children, **others)


def text(name, x, y, width, height, key=None, style="text", **others):
    """A text from the game's table. Without a key, code sets it, and needs a handle to find it."""
    others = {"text": key, "localiseText": True if key else None} | others
    return Visual("ComponentText", name, x, y, width, height, style=style, **others)


def flat_button(name, x, y, width, height, event, children=(), texture="pill.tex", sound="uiTap", **others):
    """A button that darkens while it is pressed, and then sends the event to the game."""
    events = {"OnButtonPressed": [("InvokeTrigger", "pressed")]}
    if sound:
        events = {"OnStatePressed": [("GameSound", sound)]} | events
    children = [*children, tell_game("pressed", event)]
    others = {"inputEnabled": True, "texture": texture, "textureAtlas": COMMON_ATLAS} | others
    return Visual("ComponentButton", name, x, y, width, height, children, events=events, **others)


def raised_button(name, x, y, width, height, event, children=(), colour="green", thickness=4, **others):
    """A button whose face and children move down by its thickness while it is pressed, and spring back."""
    up, down = (0, 0, 0), (0, thickness, 0)
    face_moves = [
        Animation("ButtonPressed", position=[(0, up), (50, down)]),
        Animation("ButtonReleased", position=[(0, down, "EaseOutBack"), (150, up)]),
    ]
    others["animations"] = [
        Animation("ButtonPressed", texture=[(0, f"button_{colour}_pressed.tex")]),
        Animation("ButtonReleased", texture=[(0, f"button_{colour}.tex")]),
        *others.get("animations", []),
    ]
    others = {"texture": f"button_{colour}.tex", "is_centred": True, "clipsChildren": False} | others
    face = group("face", 0, 0, width, height, children, is_centred=True, inputEnabled=None, animations=face_moves)
    return flat_button(name, x, y, width, height, event, [face], **others)


def tell_game(name, event):
    """A trigger that sends an event to the game. InvokeTrigger fires it."""
    return Component("ComponentTrigger", name, triggerOut=event)


def on_game(event, *commands):
    """A trigger that the game fires, with the commands that it runs."""
    return Component("ComponentTrigger", event, triggerIn=event, events={"OnTrigger": commands})


def way_out():
    """Triggers for the frame of a screen with animations named TransitionOut. The game waits until these have ended."""
    play = ("PlayAnimation", "parentscreen", "TransitionOut", True, "parent.transition_finished")
    return [on_game("transition_out_default", play), tell_game("transition_finished", "transition_finished")]


# Writing


def _to_text(value):
    if isinstance(value, bool):
        return str(value).lower()
    if isinstance(value, (tuple, list)):
        return ",".join(_to_text(part) for part in value)
    return f"{value:.2f}".rstrip("0").rstrip(".") if isinstance(value, float) else str(value)


def _property_to_xml(name, value):
    if not isinstance(value, PerDevice):
        return Element("property", name=name, value=_to_text(value))
    element = Element("property", name=name, value=_to_text(value.phone))
    SubElement(element, "value", sku=TABLET, value=_to_text(value.tablet))
    return element


def _event_to_xml(name, commands):
    event = Element("event", name=name)
    _add_commands(event, commands)
    return event


def _add_commands(event, commands):
    for function, *parameters in commands:
        command = SubElement(event, "command", name=function)
        for parameter in parameters:
            SubElement(command, "parameter", value=_to_text(parameter))


def _to_lines(element, indent=""):
    """One line for each element, except that a command's parameters stay on its line."""
    start = indent + "<" + " ".join([element.tag, *(f"{name}={quoteattr(value)}" for name, value in element.items())])
    if not len(element):
        return [start + "/>"]
    if element.tag == "command":
        return [start + ">" + "".join(line for child in element for line in _to_lines(child)) + "</command>"]
    inner = [line for child in element for line in _to_lines(child, indent + "    ")]
    return [start + ">", *inner, f"{indent}</{element.tag}>"]
