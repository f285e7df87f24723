/*
 * Takes its behaviour from AStrikesBeside, supplying only the ability and its type.
 */
namespace KalnBattle.AI;

public sealed class QuiravelMissilePlaybook() : AStrikesBeside<QuiravelMissileAbility>(ActiveAbilityType.QuiravelMissile);
