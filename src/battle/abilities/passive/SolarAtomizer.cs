/*
 * Collects the tiles that carry the pending-target effect from the whole board and passes them to
 * StrikeMarked with the attack to make there. A unit that covers several marked tiles is taken
 * once.
 */
namespace KalnBattle;

/// <summary>Strikes the attacker's enemies on the marked tiles.</summary>
public sealed class SolarAtomizer_PendingAttackAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => StrikeMarked(
        EffectType.SolarAtomizer_PendingTarget, DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.SolarAtomizer_PendingTarget]),
        tiles => DSL.AttackWithAttackDamage(
            DSL.Owner, DSL.Enemies(DSL.Caster, DSL.Units(tiles, unique: true)), MinMaxDamage(abilityState),
            GetDamageProfileOrDefault(DamageProfileType.Scorv), GetHits(), ActiveAbilityType.SolarAtomizer));
}
