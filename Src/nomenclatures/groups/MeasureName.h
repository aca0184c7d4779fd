#pragma once

#include "Src/nomenclatures/records/NomenklatureObject.h"

// The name of a unit in which articles are counted: pack, blister, tablet.
class TMeasureName : public TNomenklatureObject {
    Q_OBJECT
    PUBLISHED(QString, NAME)
    PUBLISHED(QString, SHORT_NAME)

public:
    Q_INVOKABLE TMeasureName() {}
    QString Validate() override;
    bool NameExists() const override; // compares both names, the long and the short one

protected:
    const TRecordTable& Table() const override;
    void Remove() override;
    TCentralRecord CentralRecord() const override;
    bool AreNamePropertiesIdentical(const TNomenklatureObject& Other) const override;
};
