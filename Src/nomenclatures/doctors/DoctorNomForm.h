#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/nomenclatures/doctors/Doctor.h"
#include "Src/nomenclatures/records/RecordEditForm.h"
#include "Src/nomenclatures/records/RecordsForm.h"
#include "Src/reports/NomenclatureReport.h"
#include "Src/reports/Reports.h"

class TDoctorEditForm : public TRecordEditForm {
    Q_OBJECT
    CONTROL(TDVObjectEdit, edName, "Name");
    CONTROL(TDVObjectEdit, edUIN, "UIN");
    CONTROL(TDVObjectEdit, edPracticeNo, "PracticeNo");
    CONTROL(TDVObjectComboBox, cbxSpecialty, "SpecialtyID",
            FillKeyedListsFromQuery("SELECT ID, NAME FROM N_DOCTOR_SPECIALTY ORDER BY ID", "ID", "NAME"));
    CONTROL(TDVObjectEdit, edEGN, "EGN");
    CONTROL(TDVObjectEdit, edAddress, "Address");
    CONTROL(TDVObjectEdit, edTel, "Tel");

public:
    explicit TDoctorEditForm(TDoctor& Doctor, QWidget* Owner = nullptr)
        : TRecordEditForm("Данни за лекар / стоматолог", Doctor, Owner)
    {
        Edit(Doctor);
        LayRecord({
            {"Име:", edName},
            {"УИН:", edUIN, "ЕГН:", edEGN},
            {"Практика No:", edPracticeNo},
            {"Специалност:", cbxSpecialty},
            {"Адрес:", edAddress},
            {"Телефон:", edTel},
        });
    }
};

class TDoctorNomForm : public TRecordsForm<TDoctor, TDoctorEditForm> {
    Q_OBJECT
    CONTROL(TGrid, dgrDoctors,
            {
                {"NAME", "Име", 36, Count("0 лекари|1 лекар")},
                {"UIN", "УИН", 13},
                {"PRACTICE_NO", "Практика No", 14},
                {"SPECIALTY", "Специалност", 26, SortedBy("S.NAME")},
                {"TEL", "Телефон", 16},
            });

public:
    explicit TDoctorNomForm(QWidget* Owner = nullptr) : TRecordsForm("Лекари / стоматолози", Owner)
    {
        List(dgrDoctors,
             R"(SELECT D.*, S.NAME AS SPECIALTY
                FROM DOCTOR D
                LEFT JOIN N_DOCTOR_SPECIALTY S ON S.ID = D.SPECIALTY_ID AND S.ID > 0
                WHERE D.ID > 0)",
             "D.NAME");
    }

protected:
    void PrintRows() override { PreviewList("Лекари", TNomenclatureReportContext::Doctors, ServedGrid()); }
};
