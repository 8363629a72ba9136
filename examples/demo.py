import quirebox

print(quirebox.__doc__)
