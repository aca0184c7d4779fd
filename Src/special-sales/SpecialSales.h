#pragma once

class TForm;

// The sales that differ from the retail one, as the rest of the program opens them: wholesale, veterans'
// medicines and controlled drugs.

void ConnectSpecialSales(); // to the list of sales and the counter's launchers

TForm* NewVeteranGroupsForm();
TForm* NewVeteranGenericsForm();
