/// Contents that have opened, and wait for the lobby to announce them.
#pragma once

class GameInfo;
struct ContentOpenCondRow;

/// Open to this player, and served where he plays.
bool CanEnter(const GameInfo& info, const ContentOpenCondRow& content);
/// Queues what has opened and was never announced: by its date, or in a battle after which the game was closed.
void QueueMissedContents(const GameInfo& info);
/// He knows of it now, also after a restart.
void NoteAnnounced(const GameInfo& info, const ContentOpenCondRow& content);
