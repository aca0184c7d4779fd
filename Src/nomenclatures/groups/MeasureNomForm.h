#pragma once

#include "Src/nomenclatures/groups/MeasureName.h"
#include "Src/nomenclatures/records/RecordEditForm.h"
#include "Src/nomenclatures/records/RecordsForm.h"
#include "Src/reports/NomenclatureReport.h"
#include "Src/reports/Reports.h"

class TMeasureNameEditForm : public TRecordEditForm {
    Q_OBJECT
    CONTROL(TDVObjectEdit, edName, "NAME");
    CONTROL(TDVObjectEdit, edShortName, "SHORT_NAME");

public:
    explicit TMeasureNameEditForm(TMeasureName& Measure, QWidget* Owner = nullptr)
        : TRecordEditForm("Мярка", Measure, Owner)
    {
        Edit(Measure);
        LayRecord({{"Наименование:", edName}, {"Съкращение:", edShortName}});
    }
};

class TMeasureNomForm : public TRecordsForm<TMeasureName, TMeasureNameEditForm> {
    Q_OBJECT
    CONTROL(TGrid, dgrMeasureNames,
            {{"NAME", "Наименование", 30, Count("0 мерки|1 мярка")}, {"SHORT_NAME", "Съкращение", 16}});

public:
    explicit TMeasureNomForm(QWidget* Owner = nullptr) : TRecordsForm("Мерки", Owner)
    {
        List(dgrMeasureNames, "SELECT * FROM MEASURE_NAME WHERE ID > 0", "NAME");
    }

protected:
    void PrintRows() override
    {
        PreviewList("Мерни единици", TNomenclatureReportContext::Measures, ServedGrid());
    }
};
