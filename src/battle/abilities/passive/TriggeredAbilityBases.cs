namespace KalnBattle;

/// <summary>Gives its owner an effect when the owner's abilities start, and does no more.</summary>
public abstract class AOwnerEffectTriggeredAbility : BaseTriggeredAbility
{
    protected abstract EffectType GetEffectType();

    /// <summary>Asked once, at the start.</summary>
    protected virtual AbilityTrigger CreateCondition(AbilityState abilityState) => DSL.Yes;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnOwnerAbilityInit;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.If(CreateCondition(abilityState), AddToOwner(GetEffectType()));

    public override Dictionary<AbilityParam, int>? GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        GetEffectImplementation(GetEffectType()).GetLocalizationData(abilityState, entities);
}

/// <summary>
/// The same in one line:
/// <code>public sealed class ParryAbility() : OwnerEffect(EffectType.Parry_ReduceHits);</code>
/// </summary>
public abstract class OwnerEffect(EffectType effectType) : AOwnerEffectTriggeredAbility
{
    protected override EffectType GetEffectType() => effectType;
}

/// <summary>
/// Sets its owner up when the owner's abilities start. The behaviour says with what:
/// <code>
/// public sealed class LegendaryCommanderAbility : InitGrant
/// {
///     protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
///         AddToOwner(EffectType.LegendaryCommander_ExtraDamage) &amp; AddToOwner(EffectType.LegendaryCommander_ExtraHits);
/// }
/// </code>
/// </summary>
public abstract class InitGrant : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.OnOwnerAbilityInit;
}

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
