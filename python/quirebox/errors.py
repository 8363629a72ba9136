"""The one exception that quirebox raises for a document or request it cannot serve."""


class QuireboxError(Exception):
    """`code` is stable and meant for programs; `message` and `hint` are meant for people.

    `details` says where the rendering of a document failed. `diagnostics` holds the warnings that made an edit
    give up. Both are None for all other failures.
    """

    def __init__(self, code, message, hint=None, details=None, diagnostics=None):
        super().__init__(code, message, hint, details, diagnostics)  # what pickle makes it from again
        self.code = code
        self.message = message
        self.hint = hint
        self.details = details
        self.diagnostics = diagnostics

    def __str__(self):
        text = f"[{self.code}] {self.message}"
        return f"{text} ({self.hint})" if self.hint else text
