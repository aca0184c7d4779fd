#pragma once

#include "Src/nomenclatures/records/NomenklatureObject.h"

// Where goods lie. Lots without a shelf are not sold, so the shelf 1 is never deleted.
class TShelf : public TNomenklatureObject {
    Q_OBJECT
    PUBLISHED(QString, NAME)
    PUBLISHED(QString, DESCRIPTION)

public:
    Q_INVOKABLE TShelf() {}
    QString Validate() override;

protected:
    const TRecordTable& Table() const override;
    void Remove() override; // its goods go to shelf 1
};
