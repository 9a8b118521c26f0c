/// A screen that banners, missions and acquisition links open with a number: its tab, chapter, store id or portal id.
#pragma once

class TakesPreset
{
public:
	/// Runs where an opener's SetData would. LobbyRouting.cpp lists what the number means to each screen.
	virtual void SetPreset(int value) = 0;

protected:
	~TakesPreset() = default;
};
