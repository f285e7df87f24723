namespace KalnBattle;

// Words for behaviours, and for what they need.
public partial class DSLFactory
{
    public AbilityBehaviour Nothing() => new NoBehaviour();

    public AbilityBehaviour If(IAbilityTrigger abilityTrigger, IAbilityBehaviour ifBehaviour, IAbilityBehaviour? elseBehaviour = null) =>
        new IfBehaviour(abilityTrigger, ifBehaviour, elseBehaviour);

    /// <summary>Runs at once: what it does forms one group, and only then others react to it.</summary>
    public void AtomicGroup(GroupType groupType, Action behaviour, IEntity? initialTarget = null) =>
        _operationProcessor.CreateAtomicGroup(groupType, behaviour, null, initialTarget, null);

    /// <summary>The state in which the owner has the ability.</summary>
    public IAbilityStateSelector AbilityState(ITargetsSelector owner, AbilityType abilityType) => new SimpleAbilityStateSelector(owner, abilityType);

    public TargetsSelector None() => Entity(null);
}
