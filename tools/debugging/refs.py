# Shows a Ref in gdb as what it points to: its class, the name of its object, and all that is in it; or none.
import gdb


def target_of(ref):
    """The living thing behind a reference, as its own class; None for none."""
    slot = gdb.parse_and_eval("Referable::slots")[int(ref["slot_"])]
    if not int(slot["target"]) or int(slot["generation"]) != int(ref["generation_"]):
        return None
    return slot["target"].cast(slot["target"].dynamic_type)


class RefPrinter:
    def __init__(self, ref):
        self.target = target_of(ref)

    def to_string(self):
        if self.target is None:
            return "none"
        name = self.target.dereference().type.name
        thing = self.target if name == "Object" else self.target["object_"]
        return f"{name} of {thing['name_']}"

    def children(self):
        if self.target is not None:
            yield "target", self.target


def find_printer(value):
    name = value.type.strip_typedefs().unqualified().name or ""
    if name == "AnyRef" or name.startswith("Ref<"):
        return RefPrinter(value)


gdb.pretty_printers.append(find_printer)
