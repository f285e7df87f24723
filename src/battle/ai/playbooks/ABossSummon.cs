using KalnCore;

namespace KalnBattle.AI;

/// <summary>Base of playbooks with which a boss summons units. The more of its summoned units are alive, the less likely the boss is to summon.</summary>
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

    /// <summary>The number of summoned units that the boss aims at.</summary>
    protected abstract int GetMaxSummons();
}
