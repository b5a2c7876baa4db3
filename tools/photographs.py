"""Lets the game take the pictures of assets/design/photographs.tsv: tools/photographs.py PROGRAM ASSETS MADE.

ASSETS is the folder that the build has laid out; MADE keeps the pictures for the next time. A picture is taken again when
anything that its scene names has changed, or anything about the heroes or the way the game draws."""
import concurrent.futures
import functools
import os
import pathlib
import shutil
import struct
import subprocess
import sys
import zlib

import kept
from tables import Table, parsed

DUSK = (0x17, 0x1B, 0x30, 0xFF)
RUNTIME = pathlib.Path(__file__).parent.parent / "src/runtime"
CAMERA = [RUNTIME / "system/Window.cpp", *sorted((RUNTIME / "drawing").iterdir())]
PLACES = ("", "photographs/", "Meshes/", "clips/")


def texts(value):
    if isinstance(value, dict):
        for each in value.values():
            yield from texts(each)
    elif isinstance(value, list):
        for each in value:
            yield from texts(each)
    elif isinstance(value, str):
        yield value


def named_by(file, assets, found):
    """The file and all others that it names, at any depth."""
    if file in found:
        return
    found.add(file)
    for name in set(texts(parsed(file))):
        for place in PLACES:
            other = assets / place / f"{name}.json"
            if name and len(name) < 100 and other.is_file():
                named_by(other, assets, found)


@functools.cache
def about_heroes(assets):
    return kept.key(*sorted((assets / "Hero").rglob("*.json")), assets / "materials.tsv")


def fingerprint(row, scene, assets):
    found = set()
    named_by(scene, assets, found)
    return kept.key(*row.values(), about_heroes(assets), pathlib.Path(__file__), *CAMERA, *sorted(found))


def chunks(png):
    at = 8
    while at < len(png):
        length, kind = struct.unpack_from(">I4s", png, at)
        yield kind, png[at + 8:at + 8 + length]
        at += length + 12


def pixels(png, width, height):
    """As the game writes them: four bytes each, every row told by the one above."""
    packed = zlib.decompress(b"".join(content for kind, content in chunks(png) if kind == b"IDAT"))
    length = 4 * width + 1
    rows = [bytes(length - 1)]
    for at in range(0, height * length, length):
        rows.append(bytes(sum(pair) & 255 for pair in zip(packed[at + 1:at + length], rows[-1])))
    return rows[1:]


def write(picture, rows):
    def chunk(kind, content):
        return struct.pack(">I", len(content)) + kind + content + struct.pack(">I", zlib.crc32(kind + content))

    header = struct.pack(">IIBBBBB", len(rows[0]) // 4, len(rows), 8, 6, 0, 0, 0)
    packed = zlib.compress(b"".join(b"\0" + row for row in rows), 9)
    picture.write_bytes(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", header) + chunk(b"IDAT", packed) + chunk(b"IEND", b""))


def halved(rows):
    """One pixel for each four."""
    for upper, lower in zip(rows[::2], rows[1::2]):
        row = bytearray(len(upper) // 2)
        for part in range(4):
            four = upper[part::8], upper[part + 4::8], lower[part::8], lower[part + 4::8]
            row[part::4] = bytes((sum(each) + 2) // 4 for each in zip(*four))
        yield row


def finish(picture, radius):
    """Halves it, so that its edges get soft, and makes the corners clear."""
    png = picture.read_bytes()
    rows = list(halved(pixels(png, *struct.unpack_from(">II", png, 16))))
    width, height = len(rows[0]) // 4, len(rows)
    for y, row in enumerate(rows):
        for x in range(width):
            aside = max(0, radius - min(x, width - 1 - x)), max(0, radius - min(y, height - 1 - y))
            beyond = (aside[0]**2 + aside[1]**2)**0.5 - radius
            row[4 * x + 3] = round(255 * min(1, max(0, 0.5 - beyond)))
    write(picture, rows)


def photograph(program, row, source, picture, assets):
    radius = int(row["corner"])
    width, height = (int(side) * (2 if radius else 1) for side in row["size"].split("x"))
    order = [program, "--screenshot", picture, "--size", f"{width}x{height}", "--scene", source, "--assets", assets,
             "--data", assets.parent / "photographer" / row["picture"]]
    subprocess.run(order, check=True, timeout=300, env={**os.environ, "ASAN_OPTIONS": "detect_leaks=0"})
    if radius:
        finish(picture, radius)


def take(program, row, assets, made):
    source = assets / "photographs" / f"{row['scene']}.json"
    picture = assets / row["folder"] / f"{row['picture']}.png"
    picture.parent.mkdir(parents=True, exist_ok=True)
    try:
        kept.fill(made / row["folder"], fingerprint(row, source, assets),
                  lambda new: photograph(program, row, source, new / picture.name, assets))
        shutil.copyfile(made / row["folder"] / picture.name, picture)
    except (OSError, subprocess.SubprocessError) as error:
        print(f"No photograph of {row['picture']}: {error}")
        if not picture.exists():
            width, height = map(int, row["size"].split("x"))
            write(picture, [bytes(DUSK) * width] * height)


def main():
    program, assets, made = (pathlib.Path(each).resolve() for each in sys.argv[1:])
    about_heroes(assets)  # once for all
    with concurrent.futures.ThreadPoolExecutor() as pool:
        list(pool.map(lambda row: take(program, row, assets, made), Table(assets / "design/photographs.tsv")))


main()
