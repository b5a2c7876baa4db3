#!/usr/bin/env python3
"""Draws all creatures side by side, as the camera of a fight sees them: creatures.py PICTURE [FOLDER]...

Without folders of assets/Prefabs/Creatures it draws them all.
"""
import json
import subprocess
import sys
import tempfile
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent
CREATURES = ROOT / "assets/Prefabs/Creatures"
COLUMNS, WIDTH, HEIGHT = 8, 2.5, 3
SCALE = 100  # pixels a unit: as in a fight
VIEWS = ["Client.Engine.Behaviours.AiCreatureBehaviour", "Client.Animation.AiCreatureAnimationController"]


def figure(path, x, z):
    name = path.relative_to(ROOT / "assets").with_suffix("").as_posix()
    views = [view.replace("Client.Engine", "Korvath.Game").replace("AiCreature", "PetCreature")
             if path.parent.name == "Pets" and "Engine" in view else view for view in VIEWS]
    return [
        {"name": path.stem, "use": name, "place": {"at": [x, 0, z]},
         "set": {"Model#place": {"turn": [0, 180, 0]}} | {view: {"enabled": False} for view in views}},
        {"name": "Label", "place": {"at": [x, 0, z - 1.3]},
         "parts": [{"type": "Runtime.WorldText", "text": path.stem, "size": 0.3}]}]


def scene(files):
    rows = -(-len(files) // COLUMNS)
    objects = [
        {"name": "Camera", "tag": "MainCamera", "place": {"at": [0, 37.6, -13.7], "turn": [70, 0, 0]},
         "parts": [{"type": "Runtime.Camera", "orthographicSize": rows * HEIGHT / 2}]},
        {"name": "Sun", "place": {"turn": [48, 40, 0]}, "parts": [{"type": "Runtime.Light", "color": [1, 0.9, 0.74, 1]}]},
        {"name": "Floor", "place": {"scale": [80, 1, 80]},
         "parts": [{"type": "Runtime.MeshRenderer", "mesh": "plane", "materials": ["Meadow"]}]}]
    for i, path in enumerate(files):
        row, column = divmod(i, COLUMNS)
        objects += figure(path, (column - (COLUMNS - 1) / 2) * WIDTH, ((rows - 1) / 2 - row) * HEIGHT)
    return {"objects": objects}, rows


def main():
    picture, folders = sys.argv[1], sys.argv[2:] or [folder.name for folder in sorted(CREATURES.glob("*/"))]
    files = [path for folder in folders for path in sorted((CREATURES / folder).glob("*.json"))]
    written, rows = scene(files)
    with tempfile.NamedTemporaryFile("w", suffix=".json") as file:
        json.dump(written, file)
        file.flush()
        size = f"{int(COLUMNS * WIDTH * SCALE)}x{int(rows * HEIGHT * SCALE)}"
        subprocess.run([ROOT / "build/release/korvath", "--screenshot", picture, "--scene", file.name, "--size", size,
                        "--after", "0.3"], check=True)


main()
