namespace KalnBattle;

/// <summary>Enemies of the owner on burning tiles take extra damage from flames and psychic attacks, whoever attacks.</summary>
public sealed class PsychicStalk_ExtraAttackDamageEffect() : BonusEffect(TriggeredAbilityType.PsychicStalk)
{
    protected override CappedEffectBonus? CappedDefenceDamage => CappedEffectBonus.Create(
        (DSL.IsUnit(DSL.Caster) | DSL.CasterIsCasterTile) & DSL.AreEnemies(DSL.Target, DSL.Owner) &
            DSL.AmountIsGreaterThanZero(DSL.EntitiesWithEffects(DSL.Tiles(DSL.Target), [EffectType.Fire])) &
            DSL.DamageProfileIs([DamageProfileType.Psychic, DamageProfileType.Flame]),
        Variable(Var.extraDmgPct), Variable(Var.maxDmg));
}

/// <summary>Displays which enemies take extra damage because they stand in fire.</summary>
public sealed class PsychicStalk_VisualEffectEffect() : BaseEffect(TriggeredAbilityType.PsychicStalk)
{
    protected override RefreshEffectTrigger[] GetRefreshTriggers() => WhenUnitsMoveOrEffectsChange;
    protected override AbilityTrigger ActiveWhen => !DSL.IsDead(DSL.Owner);

    protected override TargetsSelector Targets =>
        DSL.Units(DSL.EntitiesWithEffects(DSL.Tiles(DSL.Enemies(DSL.Owner, DSL.AllAliveUnits())), [EffectType.Fire]), unique: true);
}
