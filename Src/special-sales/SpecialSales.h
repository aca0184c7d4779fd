#pragma once

class TForm;

// The sales that differ from the retail one, as the rest of the program opens them: wholesale, veterans'
// medicines and controlled drugs.

void ConnectSpecialSales(); // connects these sales to the list of sales and to the counter's launchers

TForm* NewVeteranGroupsForm();
TForm* NewVeteranGenericsForm();
