namespace KalnBattle;

/// <summary>Strikes the attacker's enemies on the marked tiles. Both forms count as the sweep.</summary>
public abstract class TheWailingDoomAttack(EffectType mark) : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => StrikeMarked(
        mark, DSL.EntitiesWithEffects(DSL.AllTiles(), [mark]),
        tiles => DSL.AttackWithAbilityDamage(
            DSL.Owner, DSL.Enemies(DSL.Caster, DSL.Units(tiles, unique: true)), MinMaxDamage2(abilityState),
            GetDamageProfileOrDefault2(DamageProfileType.Scorv), GetHits2(), ActiveAbilityType.TheWailingDoomSweeps));
}
