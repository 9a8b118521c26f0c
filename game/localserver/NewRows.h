/// What the tables have gained since an offline account was saved.
#pragma once

class GameInfo;

/// Adds the new pupils to the book, and new bonds, departments and missions to what the account keeps for each row of a table.
/// What the tables have lost stays, as it may come back.
void AddNewRows(GameInfo& info);
