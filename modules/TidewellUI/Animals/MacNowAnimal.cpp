#include "TidewellUI/Animals/MacNowAnimal.h"

#include "TidewellUI/Language/Translation.h"

std::string displayName(MacNowAnimal animal, AppLanguage language) {
  switch (animal) {
    case MacNowAnimal::cat:
      return copyText("고양이", "Cat", language);
    case MacNowAnimal::dog:
      return copyText("강아지", "Dog", language);
    case MacNowAnimal::rabbit:
      return copyText("토끼", "Rabbit", language);
    case MacNowAnimal::bird:
      return copyText("새", "Bird", language);
    case MacNowAnimal::penguin:
      return copyText("펭귄", "Penguin", language);
    case MacNowAnimal::turtle:
      return copyText("거북이", "Turtle", language);
    case MacNowAnimal::fox:
      return copyText("여우", "Fox", language);
    case MacNowAnimal::frog:
      return copyText("개구리", "Frog", language);
    case MacNowAnimal::duck:
      return copyText("오리", "Duck", language);
    case MacNowAnimal::pig:
      return copyText("돼지", "Pig", language);
    case MacNowAnimal::hedgehog:
      return copyText("고슴도치", "Hedgehog", language);
    case MacNowAnimal::elephant:
      return copyText("코끼리", "Elephant", language);
  }
  return {};
}
