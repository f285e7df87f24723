namespace KalnBattle;

/// <summary>Answers every attack on itself, and on friends of its faction beside it, with its own, as long as no enemy is upon it.</summary>
public sealed class WarConstruct_CounterAttackEffect()
    : CounterAttackEffect(TurnsEnabled.Both, ActivationFrequency.Automatic, ActiveAbilityType.WarConstruct)
{
    protected override AbilityTrigger ActiveWhen => DSL.AmountIsZero(DSL.AdjacentEnemies(DSL.Owner, unique: true));
    protected override TargetsSelector GetCounterAttackTargets() => DSL.Caster;

    protected override AbilityTrigger GetAttackTrigger()
    {
        var friends = DSL.UnitsFromFaction(DSL.AdjacentFriends(DSL.Owner, unique: true, UnitSelectionType.Any), UnitFaction.Sylvarin, UnitSelectionType.Any);
        return !DSL.HasAdjacentEnemies(DSL.Owner, DSL.Tiles(DSL.Owner), includeSteppableOrObjects: false)
            & (DSL.OwnerIsTarget | DSL.Contains(friends, DSL.Target)) & DSL.IsInAttackRange(DSL.Owner, DSL.Caster);
    }

    protected override AbilityBehaviour GetAttackBehaviour(IEntity effect) =>
        DSL.UseNormalAttack(DSL.Owner, DSL.Caster, EffectType.WarConstruct_CounterAttack);

    /// <summary>Has no answer: it strikes with the regular attack, which knows its own damage.</summary>
    protected override IAmountFormula GetDamage(IEntity effect) => throw new NotSupportedException("It deals the damage of the regular attack");
}
