/// A logged error fails the test in which it was logged, unless the test announces it.
///
///     ExpectError("no scene 'Attic'");     an error with these words must be logged before the test ends
///     AllowErrors("is damaged");           such errors may be logged; for fuzzing, where the test cannot know
///
/// An announcement covers any number of matching errors, from any thread, and ends with its test.
#pragma once

#include <string>

void ExpectError(std::string words);
void AllowErrors(std::string words);

/// Fails the test now with the unannounced errors so far, instead of at its end: the failure then carries the current
/// SCOPED_TRACE. For tests that go through many cases. False if there were any.
bool CheckErrors();
