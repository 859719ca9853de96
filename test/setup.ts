// What every unit test needs in place of a phone.
