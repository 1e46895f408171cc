{"fog": false, "bend": false, "writesDepth": false, "renderQueue": 1500}
