#pragma once

#include "Library/freeform/FreeFormObject.h"

#include <QDateTime>

// Changes users or their rights as one unit of work, unless that would leave nobody who can go on doing so.
void ChangeUsers(const std::function<void()>& Work);

// Somebody who logs in, or a group of them. Both have the rights of the groups above them.
class TAppUser : public TFreeForm<TAppUser> {
    Q_OBJECT
    PUBLISHED(bool, IsGroup)
    PUBLISHED(QString, NAME)
    PUBLISHED(int, GROUP_ID)        // 0: none
    PUBLISHED(QString, NewPassword) // empty: the old one stays
    PUBLISHED(QString, NewPasswordAgain)
    PUBLISHED(QString, FULL_NAME)
    PUBLISHED(int, EMPLOYEE_POSITION_ID)
    PUBLISHED(QString, USER_UIN)
    PUBLISHED(QString, COMMENT)

public:
    TDialogControls GetDialogControls() const override;
    void Validate() override;
    void Load(int ID) override;
    void Save() override;
    void Delete(int ID) override; // refuses users whom documents name

private:
    int FStoredGroupID = 0;
};

// What one user or group is told about one right, beside what he has from his groups.
class TGrant : public TFreeForm<TGrant> {
    Q_OBJECT
    PUBLISHED(int, USER_ID)
    PUBLISHED(int, OBJECT_ID)
    PUBLISHED(int, State)
    PUBLISHED(bool, HasPeriod)
    PUBLISHED(QDate, FirstDay)
    PUBLISHED(QDate, LastDay)

public:
    enum EState { Inherited, Granted, Denied };

    void LoadFor(int UserID, int Right);

    TDialogControls GetDialogControls() const override;
    void Validate() override;
    void Save() override;
};
