namespace KalnBattle;

/// <summary>Strikes the attacker's enemies on the marked tiles, once for each of their tiles.</summary>
public sealed class TheLantern_AttackAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => StrikeMarked(
        EffectType.TheLantern_PendingTarget, DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.TheLantern_PendingTarget]),
        tiles => DSL.AttackWithAbilityDamage(
            DSL.Owner, DSL.Enemies(DSL.Caster, tiles), MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Energy), GetHits(),
            ActiveAbilityType.TheLantern));
}
