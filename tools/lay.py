"""Makes a folder hold what others hold together, and nothing else: tools/lay.py FOLDER SOURCE...

Of two files of one name the later source's counts. What stays the same isn't touched."""
import contextlib
import filecmp
import pathlib
import shutil
import sys


def main():
    folder, *sources = map(pathlib.Path, sys.argv[1:])
    wanted = {file.relative_to(source): file for source in sources for file in source.rglob("*") if file.is_file()}
    for old in reversed(list(folder.rglob("*"))):  # what a folder holds comes before it
        if old.is_dir():
            with contextlib.suppress(OSError):  # it still holds something
                old.rmdir()
        elif old.relative_to(folder) not in wanted:
            old.unlink()
    for name, file in wanted.items():
        to = folder / name
        if not to.exists() or not filecmp.cmp(file, to, shallow=False):
            to.parent.mkdir(parents=True, exist_ok=True)
            shutil.copyfile(file, to)


main()
