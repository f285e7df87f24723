namespace KalnBattle;

/// <summary>Strikes the attacker's enemies on the marked tiles. Both variants are credited to the ability TheWailingDoomSweeps.</summary>
public abstract class TheWailingDoomAttack(EffectType mark) : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => StrikeMarked(
        mark, DSL.EntitiesWithEffects(DSL.AllTiles(), [mark]),
        tiles => DSL.AttackWithAbilityDamage(
            DSL.Owner, DSL.Enemies(DSL.Caster, DSL.Units(tiles, unique: true)), MinMaxDamage2(abilityState),
            GetDamageProfileOrDefault2(DamageProfileType.Scorv), GetHits2(), ActiveAbilityType.TheWailingDoomSweeps));
}
