#pragma once

#include "Src/nomenclatures/records/NomenklatureObject.h"

// A doctor or dentist at one of his practices. When he works at several, he has a record for each. ID 0
// stands for the doctor of prescriptions that are not confirmed yet.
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

    // Finds the doctor by his UIN or personal number. When there
    // are several, the user chooses, and may give that up.
    bool FindByUINOrEGN(const QString& Code, bool& Cancelled);
    bool SelectByEGN();                          // lets the user choose from the list of all
    bool EditInDialog(QWidget* Owner = nullptr); // saves the doctor when the user confirms

    QString Validate() override;
    QString DisplayName() const override { return Name(); }

protected:
    const TRecordTable& Table() const override;
    void Store() override;
    void Remove() override;
};

// Takes ten digits for a UIN, other numbers for the ID, and any other text for the name.
bool FindDoctorByText(const QString& Text, int& ID, QString& Name);
