namespace KalnBattle;

/// <summary>Base of abilities that react to no event. An effect or another ability runs them directly, and provides the entities.</summary>
public abstract class FiredPart : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.Never;

    /// <summary>Removes the marks and strikes the marked entities, as an atomic group.</summary>
    protected AbilityBehaviour StrikeMarked(EffectType mark, TargetsSelector marked, Func<TargetsSelector, AbilityBehaviour> strike)
    {
        var found = DSL.Cache(marked, matchAbilityEntities: false);
        return DSL.AtomicGroup(GroupType.Ability_AtomicGroup, DSL.RemoveEffect(found, mark) & strike(found));
    }
}
