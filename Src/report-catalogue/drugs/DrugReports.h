#pragma once

// What the inspector of controlled drugs asks for. Each file of this room registers its own.
void RegisterDrugRegisters();
void RegisterDrugForms();
void RegisterDrugBlank();

inline void RegisterDrugReports()
{
    RegisterDrugRegisters();
    RegisterDrugForms();
    RegisterDrugBlank();
}
