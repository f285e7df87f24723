using KalnCore;

namespace KalnBattle.AI;

/// <summary>Restores the used ability of a friend, preferably one of a high level. The caster always considers this when it has lost half of its health, otherwise only half of the time.</summary>
public abstract class ARestoresAbilityPlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType) where TAbility : class
{
    protected override Fix64 GetUseProbability(IEntity unit) =>
        unit.GetComponent<HealthComponent>().RemainingPercentage() <= Fix64.Half ? Fix64.One : Fix64.Half;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, static context => Score(context.Target));

        static Fix64? Score(IEntity target) =>
            target.TryGetComponent(out ActiveAbilityComponent? abilities) && abilities.GetActive() is { CanCurrentlyBeUsed: false } spent
                ? spent.AbilityState.Level.IsLocked ? 0 : spent.AbilityState.Level.ToZeroBasedIndex()
                : null;
    }
}
