/// FOR_EACH(macro, a, b, c) expands to macro(a) macro(b) macro(c); FOR_EACH_WITH(macro, x, a, b) to macro(x, a) macro(x, b).
/// Works for lists of up to some 300 entries.
#pragma once

#define FOR_EACH_PARENS ()
#define FOR_EACH_EXPAND(...) FOR_EACH_EXPAND4(FOR_EACH_EXPAND4(FOR_EACH_EXPAND4(FOR_EACH_EXPAND4(__VA_ARGS__))))
#define FOR_EACH_EXPAND4(...) FOR_EACH_EXPAND3(FOR_EACH_EXPAND3(FOR_EACH_EXPAND3(FOR_EACH_EXPAND3(__VA_ARGS__))))
#define FOR_EACH_EXPAND3(...) FOR_EACH_EXPAND2(FOR_EACH_EXPAND2(FOR_EACH_EXPAND2(FOR_EACH_EXPAND2(__VA_ARGS__))))
#define FOR_EACH_EXPAND2(...) FOR_EACH_EXPAND1(FOR_EACH_EXPAND1(FOR_EACH_EXPAND1(FOR_EACH_EXPAND1(__VA_ARGS__))))
#define FOR_EACH_EXPAND1(...) __VA_ARGS__

#define FOR_EACH(macro, ...) __VA_OPT__(FOR_EACH_EXPAND(FOR_EACH_STEP(macro, __VA_ARGS__)))
#define FOR_EACH_STEP(macro, first, ...) macro(first) __VA_OPT__(FOR_EACH_AGAIN FOR_EACH_PARENS(macro, __VA_ARGS__))
#define FOR_EACH_AGAIN() FOR_EACH_STEP

#define FOR_EACH_WITH(macro, context, ...) __VA_OPT__(FOR_EACH_EXPAND(FOR_EACH_WITH_STEP(macro, context, __VA_ARGS__)))
#define FOR_EACH_WITH_STEP(macro, context, first, ...)                                                                           \
	macro(context, first) __VA_OPT__(FOR_EACH_WITH_AGAIN FOR_EACH_PARENS(macro, context, __VA_ARGS__))
#define FOR_EACH_WITH_AGAIN() FOR_EACH_WITH_STEP
