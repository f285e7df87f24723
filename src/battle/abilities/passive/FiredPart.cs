namespace KalnBattle;

/// <summary>Waits for no event: an effect or another ability fires it by name, and tells it who is who.</summary>
public abstract class FiredPart : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.Never;

    /// <summary>Strikes those who carry a mark, all at once, and takes the marks away first.</summary>
    protected AbilityBehaviour StrikeMarked(EffectType mark, TargetsSelector marked, Func<TargetsSelector, AbilityBehaviour> strike)
    {
        var found = DSL.Cache(marked, matchAbilityEntities: false);
        return DSL.AtomicGroup(GroupType.Ability_AtomicGroup, DSL.RemoveEffect(found, mark) & strike(found));
    }
}
