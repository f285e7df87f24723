/*
 * Adds a configured bonus to tiles that have one of two plant effects. An inactive effect counts
 * too, and a tile with both gets the bonus just once.
 */
using KalnCore;

namespace KalnBattle.AI;

public sealed class CamouflagePlaybook() : TriggeredAbilityPlaybook<KalnCamouflageAbility>(TriggeredAbilityType.Camouflage)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.MovementTile.HasEffect(State, EffectType.DryBush_DefenseBonus, onlyActive: false)
        || utilityCase.MovementTile.HasEffect(State, EffectType.Shrub_BonusDefense, onlyActive: false)
            ? utilityConfig.Get("CAMOUFLAGE_LikeShrubsAndDryBushes")
            : 0;
}
