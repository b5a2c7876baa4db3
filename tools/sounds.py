"""Lets the band play what has changed of sounds and songs, side by side: tools/sounds.py BAND DESIGN SOUNDFONT FOLDER."""
import concurrent.futures
import json
import os
import pathlib
import subprocess
import sys

import jobs
import kept
from tables import Table


def pieces(table):
    """The rows of each sound or song."""
    found = {}
    for row in Table(table):
        name, *cells = row.values()
        found.setdefault(str(name), []).append("\t".join(cells))
    return found


def main():
    band, design, font, folder = map(pathlib.Path, sys.argv[1:])
    instruments, sounds, songs = tables = [design / f"{name}.tsv" for name in ("instruments", "sounds", "songs")]
    players = kept.key(instruments, font, *sorted((pathlib.Path(__file__).parent / "band").iterdir()))

    large_pages = {**os.environ, "GLIBC_TUNABLES": "glibc.malloc.hugetlb=1"}  # a song fills much memory, once

    def play(piece):
        name, rows = piece
        kept.fill(folder, kept.key(players, name, *rows),
                  lambda new: subprocess.run([band, *tables, font, new, name], check=True, env=large_pages))

    work = pieces(songs) | pieces(sounds)  # the longest first
    with concurrent.futures.ThreadPoolExecutor(jobs.fitting()) as pool:
        list(pool.map(play, work.items()))

    notes = {name: json.loads((folder / f"{name}.json").read_text()) for name in sorted(work)}
    for name in work:
        (folder / f"{name}.json").unlink()
    (folder / "sounds.json").write_text(json.dumps(notes, indent=2))


main()
