#pragma once

#include "Src/nomenclatures/records/NomenklatureObject.h"

// A place where goods lie. Lots without a shelf are not sold, so the shelf 1 can't be deleted.
class TShelf : public TNomenklatureObject {
    Q_OBJECT
    PUBLISHED(QString, NAME)
    PUBLISHED(QString, DESCRIPTION)

public:
    Q_INVOKABLE TShelf() {}
    QString Validate() override;

protected:
    const TRecordTable& Table() const override;
    void Remove() override; // the goods go to shelf 1
};
