namespace KalnBattle;

/// <summary>
/// A pending attack that is declared in one line:
/// <code>public sealed class HeavyRailRifle_PendingAttackEffect() : PendingAttack(ActiveAbilityType.HeavyRailRifle, TriggeredAbilityType.HeavyRailRifle_Attack, PendingAttacker.Owner);</code>
/// </summary>
/// <param name="attack">The ability that the attacker runs, usually a <see cref="FiredPart"/>.</param>
/// <param name="survivesAttacker">Whether the attack takes place even when the attacker is dead. Then the ability must allow a dead owner, too.</param>
public abstract class PendingAttack(AbilityOrEffect sourceAbility, TriggeredAbilityType attack, PendingAttacker attacker, bool survivesAttacker = false, int priority = -1000)
    : APendingAttackEffect(sourceAbility)
{
    public override int Priority => priority;

    protected override TargetsSelector GetAttackingUnitSelector(IEntity effect) =>
        attacker == PendingAttacker.Owner ? DSL.Owner : BondedEntitySelector(effect);

    protected override TriggeredAbilityType GetTriggeredAbilityType() => attack;
    protected override bool IsExecutedIfOwnerDies() => survivesAttacker;
}
