using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses an ability that the computer knows nothing of on its first eligible target, now and then.</summary>
/// <param name="useProbability">In chances out of 99. Draws a random number even when it is 0.</param>
public sealed class DefaultActiveAbilityPlaybook(ActiveAbilityType abilityType, int useProbability) : BasePlaybook(abilityType)
{
    public override bool ShouldEvaluate(IEntity unit) => Random.NextBool(useProbability);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => (Fix64)3 / 2, minUtility: 1);
}

public sealed class DefaultPlaybookRows : IPlaybookRows
{
    /// <summary>The shot itself is never chosen: aiming leads to it.</summary>
    public void AddTo(PlaybookRegistrations registrations) =>
        registrations.Add(ActiveAbilityType.PrecisionShot, () => new DefaultActiveAbilityPlaybook(ActiveAbilityType.PrecisionShot, 0));
}
