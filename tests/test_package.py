import quirebox._quirebox


def test_module_loads():
    assert quirebox._quirebox.__name__.endswith("_quirebox")
