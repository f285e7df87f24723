using KalnCore;

namespace KalnBattle.AI;

/// <summary>For friends whose ability is spent, the higher its level the better. More urgent when the caster is badly hurt.</summary>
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
