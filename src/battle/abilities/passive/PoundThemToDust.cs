/*
 * Gathers the marked tiles from the whole board and hands them to StrikeMarked, along with the
 * attack to run on them.
 */
namespace KalnBattle;

/// <summary>Shoots at all units on the marked tiles.</summary>
public sealed class PoundThemToDust_AttackAbility : FiredPart
{
    /// <summary>
    /// With unique set, a unit standing on two marked tiles is listed once.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => StrikeMarked(
        EffectType.PoundThemToDust_PendingTarget, DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.PoundThemToDust_PendingTarget]),
        tiles => DSL.AttackWithAbilityDamage(
            DSL.Owner, DSL.Units(tiles, unique: true), MinMaxDamage(abilityState), GetDamageProfile(), GetHits(), ActiveAbilityType.PoundThemToDust));
}
