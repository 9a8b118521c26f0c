/// Changes the language of the whole game: its texts, and the fonts in which screens write them.
#pragma once

#include "engine/task/Task.h"
#include "game/base/Singleton.h"
#include "game/tables/StringTable.h"
#include "game/tables/TitleStringTable.h"
#include "schema/AppEnums.h"

#include <memory>

class SpriteAtlas;

/// Where the tables of texts come from. None where there is no such table (yet).
class TextSource : public Singleton<TextSource>
{
public:
	TextSource() = default;
	virtual ~TextSource() = default;
	/// Comes with the game.
	virtual std::shared_ptr<const TitleStringTable> LoadTitle() = 0;
	/// Has to be downloaded first.
	virtual TaskOf<std::shared_ptr<const StringTable>> LoadGame() = 0;
};

/// Only the texts of the title screen. False when they are missing.
bool InitLocalize_Title(eLANGUAGE language);
/// The texts of the game, on top of those of the title, which are read anew only if wanted. Everything is loaded before
/// the first text changes: an error leaves the old language as it was.
Task InitLocalize(eLANGUAGE language, bool titleStrLoad);

/// The variant of a picture atlas in the player's language; none when there is none.
const SpriteAtlas* GetUIAtlas(std::string_view name);
