namespace KalnBattle;

/// <summary>Costs the caster a share of its health, but does not end its turn.</summary>
public sealed class SkarvelVrazzAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public override bool ActiveAbilityIsUsed(IEntity caster) => false;
    public override IAbilityTrigger EndsTurn() => DSL.False;

    /// <summary>The target's friends that stand next to both target and caster.</summary>
    public TargetsSelector GetAdjacentTargets() => DSL.AdjacentUnits(DSL.CasterTile, unique: true) & DSL.AdjacentFriends(DSL.Target, unique: true);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var profile = GetDamageProfileOrDefault(DamageProfileType.Physical);
        ExecuteAtomic(
            Strike(DSL.Target, MinMaxDamage(abilityState), profile: profile) & Strike(GetAdjacentTargets(), MinMaxDamage(abilityState), profile: profile),
            entities, GroupType.Ability_AtomicGroup);
        var price = DSL.PercentageOf(DSL.StatAmount(DSL.Caster, StatType.Health), Constant(Const.hpPct));
        Execute(DSL.ChangeStat(DSL.Caster, new(StatType.Health, StatPart.Current), ChangeStatMode.Remove, price), entities);
    }
}
