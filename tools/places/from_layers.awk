#!/usr/bin/awk -f
# Turns a list of layers, as places are first composed, into the lines of a scene. What it prints is a beginning: put it
# into data/scenes, make the place longer, and give it its LevelConfig and the keys of its doors.
#
#   tools/places/from_layers.awk village.txt > data/scenes/village.json
#
# A line of such a list, from back to front, in pixels at 1280 x 720:   img world/plants/tuft 462 562 s=0.8 flip

function number(x) { x = sprintf("%.3f", x); sub(/\.?0+$/, "", x); return x == "-0" ? "0" : x }
function at(x, y) { return "\"at\": [" number(x / 80) ", " number(y / 80) "]" }
function option(name, otherwise,   i) {
  for (i = 5; i <= NF; i++) if (index($i, name "=") == 1) return substr($i, length(name) + 2)
  return otherwise
}
function flipped(   i) { for (i = 5; i <= NF; i++) if ($i == "flip") return 1; return 0 }
function scale() { return option("s") ? ", \"scale\": " number(option("s")) : "" }
function sprite(fields) {  # what differs from the template
  if (flipped()) fields = fields ", \"FlipX\": true"
  if (option("mul") option("a"))
    fields = fields ", \"Tint\": \"" option("mul", "#FFFFFF") sprintf("%02X", option("a", 1) * 255) "\""
  return fields ? ", \"Sprite\": { " substr(fields, 3) " }" : ""
}

# Ground pieces by their left end.
function ground(kind, x,   column, i, shape) {
  shape = "_"
  sub(/^ground_?/, "", kind)
  if (sub(/_?up$/, "", kind)) shape = "/"
  if (sub(/_?down$/, "", kind)) shape = "\\\\"
  if (kind == "mud") shape = "m"
  else { sub(/_?b$/, "", kind); surface = kind }
  for (i = 0; i < option("n", 1); i++) {
    column = int((x + i * option("step")) / 160 + 10)
    if (!pieces++ || column < first) { first = column; start = x }
    if (column > last) last = column
    shapes[column] = shape
  }
}

$1 == "sky" {
  for (i = 4; i <= NF; i++) {
    split($i, stop, ":")
    stops = stops (stops ? ", " : "") "{ \"At\": " stop[1] ", \"Value\": \"" stop[2] "\" }"
  }
}
$1 == "ambient" { light = $2 }
$1 == "light" {
  near[++things] = at($3, 560 - $4) ", \"Light\": { \"Range\": " number(2 * option("s", 1)) ", \"Tint\": \"" option("mul") \
                   "\", \"Intensity\": " option("pow", 1) " }"
}
$1 != "img" { next }
{ depth = split($2, path, "/"); name = path[depth]; group = depth == 3 ? path[2] : "placed" }
name ~ /^ground/ && name != "ground_shade" { ground(name, $3) }
group == "ground" || group == "sky" && name != "mist" || name ~ /_light$|^front_leaves$/ { next }
group == "far" || name == "mist" {
  sub(/^bg_/, "", name)
  if (!known[name, $4]++) far[++layers] = "\"from\": \"Far/" name "\", " at($3 - 640, 560 - $4) scale() sprite()
  next
}
{
  if (name ~ /^to_/) text = "\"from\": \"Doors/" substr(name, 4) "\", "
  else if (group == "placed" || group == "doors") text = ""
  else text = "\"from\": \"Scenery/" name "\", "
  text = text at($3, 562 - $4) scale()
  if (text !~ /from/) text = text sprite(", \"Image\": \"" $2 "\", \"Sorting\": \"Back\"")
  else if (name ~ /^(wall_|under_house|rafters|thatch|beams|water$)/) text = text sprite(", \"Tiles\": [" option("n", 1) ", 1]")
  else text = text sprite() (option("n") ? ", \"Row\": { \"Times\": " option("n") ", \"Step\": " number(option("step") / 80) " }" : "")
  if (name ~ /^to_/) text = text ", \"TeleportOnPress\": { \"EnterSceneKey\": \"\", \"TimeTravel\": 10 }"
  near[++things] = text
}

END {
  print "{ \"objects\": ["
  print "  { \"name\": \"Place\", \"LevelConfig\": {" (stops ? "" : " \"HasSky\": false, \"CanRain\": false, \"ColorStyle\": \"" (light ? light : "#FFFFFF") "\" ") "}, \"ViewBorders\": { \"Left\": 0, \"Right\": 16 } },"
  if (stops) {
    print "  { \"from\": \"World/Outdoors\","
    print "    \"change\": { \"Sky\": { \"SkyGradient\": { \"Stops\": [" stops "] } } },"
    print "    \"children\": ["
    for (i = 1; i <= layers; i++) print "      { " far[i] " }" (i < layers ? "," : "")
    print "    ] },"
  } else {
    print "  { \"from\": \"World/Indoors\" },"
    for (i = 1; i <= layers; i++) print "  { " far[i] " },"
  }
  for (i = first; i <= last; i++) run = run (i in shapes ? shapes[i] : " ")
  if (run) print "  { \"from\": \"World/Ground\", " at(start, 0) ", \"GroundRun\": { " (surface ? "\"Kind\": \"" surface "\", " : "") "\"Shape\": \"" run "\" } },"
  for (i = 1; i <= things; i++) print "  { " near[i] " }" (i < things ? "," : "")
  print "] }"
}
