#pragma once

class TADelivery;

// Read the header and the lines of the delivery's file, not yet matched with articles. A bad line is noted,
// and taken when only some of its values are wrong. A file that can't be read at all raises.
void ReadTextFile(TADelivery& Delivery);
void ReadXmlFile(TADelivery& Delivery);
