#include "engine/data/record_file.h"

#include "engine/base/numbers.h"
#include "engine/data/data_files.h"

std::unique_ptr<Data> RecordReading::Load(const std::string& file) { return DataFiles::Load(file); }

void RecordReading::Fail(const Data& at, const std::string& expected) {
  DataFiles::Mistake(file_, at.line, Str("expected ", expected, "; found ", at.Describe()));
}
void RecordReading::WantObject(const Data& name, AnyRef&) { Fail(name, "a plain value: this file knows no objects"); }
void RecordReading::WantComponent(const Data& name, const ClassTable&, AnyRef& into) { WantObject(name, into); }
