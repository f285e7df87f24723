using KalnCore;

namespace KalnBattle.AI;

/// <summary>Serves abilities without a playbook of their own: now and then uses them on the first eligible target.</summary>
/// <param name="useProbability">The chance of a use, out of 99. A random number is drawn even when it is 0.</param>
public sealed class DefaultActiveAbilityPlaybook(ActiveAbilityType abilityType, int useProbability) : BasePlaybook(abilityType)
{
    public override bool ShouldEvaluate(IEntity unit) => Random.NextBool(useProbability);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => (Fix64)3 / 2, minUtility: 1);
}

public sealed class DefaultPlaybookRows : IPlaybookRows
{
    /// <summary>The computer never chooses the shot itself, because aiming leads to it.</summary>
    public void AddTo(PlaybookRegistrations registrations) =>
        registrations.Add(ActiveAbilityType.PrecisionShot, () => new DefaultActiveAbilityPlaybook(ActiveAbilityType.PrecisionShot, 0));
}
