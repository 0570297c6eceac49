#include "TidewellUI/Animals/MacNowAnimal.h"

std::string displayName(MacNowAnimal animal, const TidewellCopy& copy) {
  switch (animal) {
    case MacNowAnimal::cat:
      return copy.text("고양이", "Cat");
    case MacNowAnimal::dog:
      return copy.text("강아지", "Dog");
    case MacNowAnimal::rabbit:
      return copy.text("토끼", "Rabbit");
    case MacNowAnimal::bird:
      return copy.text("새", "Bird");
    case MacNowAnimal::penguin:
      return copy.text("펭귄", "Penguin");
    case MacNowAnimal::turtle:
      return copy.text("거북이", "Turtle");
    case MacNowAnimal::fox:
      return copy.text("여우", "Fox");
    case MacNowAnimal::frog:
      return copy.text("개구리", "Frog");
    case MacNowAnimal::duck:
      return copy.text("오리", "Duck");
    case MacNowAnimal::pig:
      return copy.text("돼지", "Pig");
    case MacNowAnimal::hedgehog:
      return copy.text("고슴도치", "Hedgehog");
    case MacNowAnimal::elephant:
      return copy.text("코끼리", "Elephant");
  }
  return {};
}
