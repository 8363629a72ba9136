import quirebox._quirebox as module


def test_exported_names():
    functions = [name for name, value in vars(module).items() if callable(value) and not isinstance(value, type)]
    assert module.__all__ == [*functions, "MAX_FILE_SIZE"]
    assert module.MAX_FILE_SIZE == 100 * 1024 * 1024
