#include "characters/looks/body_language.h"

#include "engine/animation/animator.h"

DESCRIBE(BodyLanguage, Component) { METHODS(OnHit, OnEatItem, OnDead, OnRespawn) }

Ref<Animator> BodyLanguage::animator() const { return object().GetBelow<Animator>(); }

void BodyLanguage::OnHit() {
  if (Ref<Animator> body = animator()) {
    body->SetBool("Hitted", false);  // each blow is felt, also while the last one is remembered
    body->SetBool("Hitted", true);
  }
}
void BodyLanguage::OnEatItem() {
  if (Ref<Animator> body = animator()) body->SetTrigger("Eat");
}
void BodyLanguage::OnDead() {
  if (Ref<Animator> body = animator()) body->SetBool("Dead", true);
}
void BodyLanguage::OnRespawn() {
  if (Ref<Animator> body = animator()) body->SetBool("Dead", false);
}
