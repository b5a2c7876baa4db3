"""Tells how many compilers, songs or tests this machine has room for at once."""
import contextlib
import os
import pathlib
import re
import subprocess

LARGEST = 800_000_000  # bytes that a compiler takes; more of them than there is room for would stop the whole machine
# What a container may use of its machine's memory, and where that stood formerly.
LIMITS = "/sys/fs/cgroup/memory.max", "/sys/fs/cgroup/memory/memory.limit_in_bytes"


def fitting():
    most = [os.cpu_count() + 2]
    ninja = subprocess.run(["ninja", "--help"], capture_output=True, text=True).stderr  # knows a container's processors
    most += map(int, re.findall(r"-j N .*default=(\d+)", ninja))
    free = re.findall(r"MemAvailable: *(\d+) kB", pathlib.Path("/proc/meminfo").read_text())
    most += (int(kilobytes) * 1000 // LARGEST for kilobytes in free)
    for limit in LIMITS:
        with contextlib.suppress(OSError, ValueError):  # mostly there is none
            most.append(int(pathlib.Path(limit).read_text()) // LARGEST)
    return max(min(most), 1)


if __name__ == "__main__":
    print(fitting())
