using KalnCore;

namespace KalnBattle.AI;

/// <summary>Lets a boss summon the more readily the fewer of its summons are alive.</summary>
public abstract class ABossSummonAbilityPlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType)
    where TAbility : class
{
    private static readonly Fix64 _firstTurnProbability = Fix64.Half;

    protected override Fix64 GetUseProbability(IEntity unit)
    {
        if (unit.GetBaseUnitComponent()!.StartedTurns <= 1) return _firstTurnProbability;
        int alive = unit.GetChildren(State, child => child.IsAlive(State)).Count;
        return Fix64.One - (Fix64)8 / 10 * alive / GetMaxSummons();
    }

    /// <summary>How many the boss would like to have.</summary>
    protected abstract int GetMaxSummons();
}
