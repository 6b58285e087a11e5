# The game's entry in the menu of the desktop. README.md says how to add it there.
cat <<RULE
rule desktop
  command = printf '%s\n' '[Desktop Entry]' Type=Application Name=Flight 'Exec="${OUT%/*}/flight"' 'Icon=$OUT/Icon.png' 'Categories=Game;Simulation;' >\$out
build $OUT/flight.desktop: desktop
RULE
