/// A button that pays with materials. It glows only while a tap would work; a tap on the quiet one says what is missing.
#pragma once

class Button;

void ShowReady(const Button& button, bool isReady);
