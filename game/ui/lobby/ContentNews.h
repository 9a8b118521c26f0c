/// Contents that have opened, and wait for the lobby to announce them.
#pragma once

#include "game/rules/BookLists.h"

#include <string_view>

struct ContentOpenCondRow;

/// Queues what has opened and was never announced: by its date, or in a battle after which the game was closed.
void QueueMissedContents(const GameInfo& info);
/// The player knows of it now, and its lesson waits for the first visit, also after a restart.
void NoteAnnounced(const GameInfo& info, const ContentOpenCondRow& content);

/// A bond whose story the player could see now, or null: nobody looks for one in the album.
RelationRef FindNewBondStory(const GameInfo& info);
/// The first explains itself. Later the player gets to the page with all of them.
void OfferBondStory(const GameInfo& info, const RelationRef& bond);

/// Whether a tutorial leads there from the lobby.
bool CanShowWay(const ContentOpenCondRow& content);
/// From the lobby to the content, with its lesson.
void ShowWay(const GameInfo& info, const ContentOpenCondRow& content);
/// Whether it has been announced, and still has its lesson to give.
bool IsUnvisited(const GameInfo& info, std::string_view content);
/// For whoever gets there by himself, from wherever: gives the lesson if it is still to come.
void IntroduceContent(const GameInfo& info, std::string_view content);
