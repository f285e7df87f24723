namespace KalnBattle.AI;

/// <summary>
/// Leads a person's units, who are dearer to that person than a quick victory. The usual preferences and careful ones each suggest something, so does the
/// safest place in reach, and to draw back is always possible, as is an ability in place of a plain attack; what turns out best for the whole side is done.
/// </summary>
public sealed class CarefulUnitTactic(DefaultAiUnitTactic usual, DefaultAiUnitTactic careful, LookAhead lookAhead) : IAiUnitTactic
{
    /// <summary>What promises less than that, in units' lives, is not worth keeping the battle waiting.</summary>
    private const double LeastGain = 0.05;

    /// <summary>Nobody likes to see a unit idle while the last enemies are beaten, only because it might get a scratch.</summary>
    private const double LeastGainOfIdling = 0.5;

    /// <summary>A trial is too short to show what an ability is good for that was not used.</summary>
    private const double SparedAbility = 0.25;

    /// <summary>In a race for damage, who gives a round away needs so many more to make up for it.</summary>
    private const int RoundsWorthLivingFor = 4;

    public IEnumerator<List<IInputMessage>?> CalculateNextActionForUnit(IEntity unit)
    {
        List<List<IInputMessage>> plans = [];
        foreach (var steps in new[]
        {
            usual.CalculateNextActionForUnit(unit), careful.CalculateNextActionForUnit(unit), careful.DrawBack(unit), careful.ActFromSafety(unit),
        })
        {
            List<IInputMessage>? plan = null;
            using (steps)
                while (steps.MoveNext())
                {
                    plan = steps.Current;
                    yield return null;
                }
            if (plan is { Count: > 0 }) Add(plan);
        }
        if (plans.Count > 0)
            foreach (var plan in usual.UseAbilitiesInstead(unit, plans[0])) Add(plan);
        // The mightiest shot is not for somebody whom any blow fells.
        List<List<IInputMessage>> sparing = [.. plans.Select(plan => usual.SpareAbility(unit, plan)).OfType<List<IInputMessage>>()];
        foreach (var plan in sparing) Add(plan);
        var best = plans.FirstOrDefault();
        double most = double.MinValue;
        bool mayIdle = true;
        int? roundsLeft = lookAhead.GetRoundsLeftOfRace();
        for (int i = 0; i < plans.Count && plans.Count > 1; i++)
        {
            bool idles = !plans[i].Exists(message => message is ActiveAbilityMessage);
            // A trial is too short to show what it costs to stay away from the enemy.
            if (roundsLeft != null && idles && !mayIdle) continue;
            double? worth = null;
            using (var steps = lookAhead.Judge(plans[i]))
                while (steps.MoveNext())
                {
                    worth = steps.Current;
                    yield return null;
                }
            if (worth == null)
            {
                best = plans[0];
                break;
            }
            if (i == 0)
            {
                worth += LeastGain;
                mayIdle = roundsLeft == null ? lookAhead.SawDanger || !lookAhead.IsAsGoodAsWon() : lookAhead.SawDanger && roundsLeft >= RoundsWorthLivingFor;
            }
            else if (!mayIdle && idles) worth -= LeastGainOfIdling;
            if (sparing.Exists(plan => WhatIsDone(plan) == WhatIsDone(plans[i]))) worth += SparedAbility;
            if (worth > most) (best, most) = (plans[i], worth.Value);
        }
        yield return best;

        void Add(List<IInputMessage> plan)
        {
            if (!plans.Exists(other => WhatIsDone(other) == WhatIsDone(plan))) plans.Add(plan);
        }
    }

    public IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(
        IEntity unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideRange, UtilityDefinition? customUtility) =>
        usual.CalculateAbilityActionForUnit(unit, abilityType, allowOnlyMove, overrideRange, customUtility);

    public IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(IEntity unit, ActiveAbilityType abilityType, List<IEntity> movementTiles) =>
        usual.CalculateAbilityActionForUnit(unit, abilityType, movementTiles);

    public IEnumerator<List<IInputMessage>?> CalculateMovementForUnit(IEntity unit, int? overrideRange, UtilityDefinition? overrideTileUtility) =>
        usual.CalculateMovementForUnit(unit, overrideRange, overrideTileUtility);

    private static (Position?, EntityId?, ActiveAbilityType?) WhatIsDone(List<IInputMessage> plan)
    {
        var ability = plan.OfType<ActiveAbilityMessage>().FirstOrDefault();
        return (plan.OfType<MoveUnitMessage>().FirstOrDefault()?.To, ability?.TargetId, ability?.ActiveAbilityType);
    }
}
