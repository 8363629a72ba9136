"""Read, edit, write and convert documents of the Korean word processor Hangul."""
