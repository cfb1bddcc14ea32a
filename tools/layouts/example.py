#!/usr/bin/env python3
"""Writes the screen that content/ui/README.md shows: tools/layouts/example.py FOLDER"""

import sys

from screen_writer import FRAME_HEIGHT, FRAME_WIDTH, Screen, flat_button, frame, middle, panel, shade, text

WIDTH, HEIGHT = 240, 110

paper = panel(
    "paper",
    middle(FRAME_WIDTH, WIDTH),
    middle(FRAME_HEIGHT, HEIGHT),
    WIDTH,
    HEIGHT,
    [
        text("greeting", 10, 12, 220, 40, "GREETING", style="title", fontSize=26),
        flat_button("ok", 70, 62, 100, 32, "ok_pressed", [text("word", 0, 0, 100, 32, "OK_BTN")]),
    ],
)
Screen("popup_example", "Says hello", [shade(), frame([paper])], layerName="question", screenPriority=40).write(sys.argv[1])
