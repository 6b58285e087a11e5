# The game's entry in the menu of the desktop, which also opens links to gifts. README.md says how to add it there.
cat <<RULE
rule desktop
  command = printf '%s\n' '[Desktop Entry]' Type=Application Name=Flight 'Exec="${OUT%/*}/flight" %u' 'Icon=$OUT/Icon.png' 'Categories=Game;Simulation;' 'MimeType=x-scheme-handler/flight;' >\$out
build $OUT/flight.desktop: desktop
RULE
