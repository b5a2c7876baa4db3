"""Keeps what the build makes of tables for all clones on this machine, beside the compiler's cache.

tools/kept.py FOLDER FILE... -- COMMAND... fills FOLDER with what the command writes into the folder "{}", or wrote when
the files were the same."""
import contextlib
import hashlib
import os
import pathlib
import shutil
import subprocess
import sys
import tempfile
import time

PLACE = pathlib.Path(os.environ.get("XDG_CACHE_HOME") or pathlib.Path.home() / ".cache") / "korvath-assets"
UNUSED = 30 * 86400  # seconds after which something goes


def key(*parts):
    """Of texts and the contents of files."""
    total = hashlib.sha256()
    for part in parts:
        content = part.read_bytes() if isinstance(part, pathlib.Path) else str(part).encode()
        total.update(b"%d " % len(content) + content)
    return total.hexdigest()


def forget_unused():
    for folder in PLACE.iterdir():
        with contextlib.suppress(FileNotFoundError):  # another build has just finished it
            if folder.stat().st_mtime < time.time() - UNUSED:
                shutil.rmtree(folder, ignore_errors=True)


def fill(folder, name, make):
    """Fills the folder with what make(new folder) writes, or wrote the last time under this name."""
    kept = PLACE / name
    if not kept.is_dir():
        PLACE.mkdir(parents=True, exist_ok=True)
        forget_unused()
        new = pathlib.Path(tempfile.mkdtemp(prefix="new-", dir=PLACE))
        try:
            make(new)
            new.rename(kept)  # it appears when it is complete
        except OSError:
            if not kept.is_dir():  # another build was faster
                raise
        finally:
            shutil.rmtree(new, ignore_errors=True)
    os.utime(kept)
    for file in kept.rglob("*"):
        if file.is_file():
            to = folder / file.relative_to(kept)
            to.parent.mkdir(parents=True, exist_ok=True)
            shutil.copyfile(file, to)


def main():
    at = sys.argv.index("--")
    folder, files, command = pathlib.Path(sys.argv[1]), map(pathlib.Path, sys.argv[2:at]), sys.argv[at + 1:]
    fill(folder, key(*files),
         lambda new: subprocess.run([new if word == "{}" else word for word in command], check=True))


if __name__ == "__main__":
    main()
