"""Read, edit, write and convert documents of the Korean word processor Hangul."""
from quirebox import _quirebox
from quirebox._quirebox import *
from quirebox.errors import QuireboxError

__all__ = [*_quirebox.__all__, "QuireboxError"]
