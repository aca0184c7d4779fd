#pragma once

#include "Library/Controls/KeyedItems.h"
#include "Platform/values/Published.h"

// A user on his way in: who he says he is, with which
// password. The window edits it, the command line fills it.
class TLogin : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, UserID, -1)
    PUBLISHED(QString, LoginPassword)
    PUBLISHED(int, GroupID)

public:
    TLogin(); // begins with the user who was last here

    // Groups and former staff can't log in, so they aren't here.
    const TKeyItems& Users() const { return FUsers; }

    // Looks for "-user" with a name and "-password" (or
    // "-pas") with his password; false when they name nobody.
    bool Read(const QStringList& CommandLine);

    // Raises what is wrong; otherwise the group is known now.
    void CheckPassword();

private:
    TKeyItems FUsers;
};
