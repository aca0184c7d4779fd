#include "Tests/Peers/fiscal/SimulatedDevice.h"

#include "Tests/Peers/fiscal/DatecsFamilyDevice.h"
#include "Tests/Peers/fiscal/DatecsXDevice.h"
#include "Tests/Peers/fiscal/TremolDevice.h"

QStringList SimulatedFamilies()
{
    return {"datecs", "datecs-keypad", "eltrade", "daisy", "tremol", "datecs-x"};
}

std::unique_ptr<TSimulatedDevice> MakeSimulatedDevice(const QString& Family)
{
    switch (SimulatedFamilies().indexOf(Family)) {
    case 0:
        return std::make_unique<TDatecsFamilyDevice>(TDatecsFamilyDevice::Printer);
    case 1:
        return std::make_unique<TDatecsFamilyDevice>(TDatecsFamilyDevice::KeyPad);
    case 2:
        return std::make_unique<TDatecsFamilyDevice>(TDatecsFamilyDevice::Eltrade);
    case 3:
        return std::make_unique<TDatecsFamilyDevice>(TDatecsFamilyDevice::Daisy);
    case 4:
        return std::make_unique<TTremolDevice>();
    case 5:
        return std::make_unique<TDatecsXDevice>();
    default:
        return nullptr;
    }
}
