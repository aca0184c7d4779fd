#pragma once

#include "Src/nomenclatures/records/NomenklatureObject.h"

// A doctor or dentist at one of his practices; who works at several has a record for each. ID 0 stands for
// the doctor of prescriptions that are not confirmed yet.
class TDoctor : public TNomenklatureObject {
    Q_OBJECT
    PUBLISHED(QString, Name)
    PUBLISHED_WITH_RULE(QString, UIN)
    PUBLISHED_WITH_RULE(QString, PracticeNo)
    PUBLISHED(QString, EGN)
    PUBLISHED(QString, Address)
    PUBLISHED(QString, Tel)
    PUBLISHED(int, SpecialtyID)
    Q_PROPERTY(QString SpecialtyVis READ SpecialtyVis)

public:
    Q_INVOKABLE TDoctor() {}
    void SetUIN(const QString& Value) { Publish(FUIN, Value.trimmed().left(20)); }
    void SetPracticeNo(const QString& Value) { Publish(FPracticeNo, Value.trimmed().left(10)); }
    QString SpecialtyVis() const; // empty when there is none

    // By his UIN or personal number. The user chooses where there are several, and may give that up.
    bool FindByUINOrEGN(const QString& Code, bool& Cancelled);
    bool SelectByEGN();                          // from the list of all
    bool EditInDialog(QWidget* Owner = nullptr); // saved when confirmed

    QString Validate() override;
    QString DisplayName() const override { return Name(); }

protected:
    const TRecordTable& Table() const override;
    void Store() override;
    void Remove() override;
};

// Ten digits are a UIN, others the ID, anything else the name.
bool FindDoctorByText(const QString& Text, int& ID, QString& Name);
