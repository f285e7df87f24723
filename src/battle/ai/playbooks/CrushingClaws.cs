/*
 * Ties the ability to the behaviour inherited from AStrikesBeside and adds none of its own.
 */
namespace KalnBattle.AI;

public sealed class CrushingClawsPlaybook() : AStrikesBeside<CrushingClawsAbility>(ActiveAbilityType.CrushingClaws);
