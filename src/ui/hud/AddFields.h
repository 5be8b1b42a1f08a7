#pragma once

// Lists fields under their own names from inside a `ListFields`: what FIELDS does, for a class whose header only
// declares the classes of its widgets.
#define ADD_FIELDS(fields, ...) fields.AddAll(#__VA_ARGS__, __VA_ARGS__)
