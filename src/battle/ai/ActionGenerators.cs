namespace KalnBattle.AI;

/// <summary>Finds the best action of one kind for a unit.</summary>
public interface IActionGenerator
{
    /// <summary>The enumerator has to be stepped to its end; only its last value counts, and that is null when no action was found.</summary>
    /// <param name="positions">The positions from which the unit may act.</param>
    /// <param name="overrideUtility">Replaces the utilities that usually rank the actions.</param>
    IEnumerator<UnitAction?> GenerateActions(IEntity unit, UnitPosition startPosition, List<UnitPosition> positions, UtilityDefinition? overrideUtility);
}

public abstract class AActionGenerator : IActionGenerator
{
    public abstract IEnumerator<UnitAction?> GenerateActions(
        IEntity unit, UnitPosition startPosition, List<UnitPosition> positions, UtilityDefinition? overrideUtility);

    protected static bool CanAbilityBeUsed(IEntity unit, ActiveAbility ability) =>
        !unit.IsAbilityBlocked(ability.AbilityName) && ability.CanCurrentlyBeUsed;
}

/// <summary>Chooses the best use of a unit's abilities with the help of their playbooks.</summary>
/// <param name="abilityTypes">Whether the generator may use an ability.</param>
public sealed class ActiveAbilityActionGenerator(Func<ActiveAbilityType, bool> abilityTypes, AiServices services) : AActionGenerator
{
    public override IEnumerator<UnitAction?> GenerateActions(
        IEntity unit, UnitPosition startPosition, List<UnitPosition> positions, UtilityDefinition? overrideUtility)
    {
        if (unit.HasFlag(UnitFlag.ActiveAbilityUsed)) yield break;
        var bucket = new Bucket<UnitAction>();
        foreach (var ability in unit.GetComponent<ActiveAbilityComponent>().Abilities)
        {
            var type = ability.AbilityName;
            if (!CanAbilityBeUsed(unit, ability) || !abilityTypes(type) || services.Restraint?.RulesOut(type, services.Query) == true) continue;
            var playbook = services.PlaybookDatabase.LoadPlaybook(type, fallbackToDefault: true)!;
            // A search that was broken off leaves its caches behind.
            playbook.ResetCaches();
            if (!playbook.ShouldEvaluate(unit) || !playbook.ShouldEvaluate(unit, positions)) continue;
            for (int i = 0; i < positions.Count; i++)
            {
                services.Preparer.Prepare(unit, positions, i);
                if (playbook.ShouldEvaluate(unit, positions[i], positions) && services.Query.HasValidTargets(unit, positions[i], type)
                    && playbook.Evaluate(unit, positions[i], overrideUtility) is { } uses) bucket.Merge(uses);
                yield return null;
            }
            if (positions.Count == 0 && playbook.CanHandleNullCasterTile
                && playbook.Evaluate(unit, UnitPosition.NullPosition(), overrideUtility) is { } usesWithoutPlace) bucket.Merge(usesWithoutPlace);
            playbook.ResetCaches();
        }
        yield return bucket.ChooseAction()?.Content;
    }
}

/// <summary>Picks a use of any ability on any target at random, all with the same chance.</summary>
public sealed class RandomAbilityActionGenerator(AiServices services) : AActionGenerator
{
    public override IEnumerator<UnitAction?> GenerateActions(
        IEntity unit, UnitPosition startPosition, List<UnitPosition> positions, UtilityDefinition? overrideUtility)
    {
        if (unit.HasFlag(UnitFlag.ActiveAbilityUsed)) yield break;
        var actions = new List<UnitAction>();
        foreach (var ability in unit.GetComponent<ActiveAbilityComponent>().Abilities)
        {
            if (!CanAbilityBeUsed(unit, ability)) continue;
            foreach (var position in positions)
            {
                AddUses(position, ability.AbilityName);
                yield return null;
            }
            if (positions.Count == 0 && services.PlaybookDatabase.LoadPlaybook(ability.AbilityName, fallbackToDefault: true)!.CanHandleNullCasterTile)
                AddUses(UnitPosition.NullPosition(), ability.AbilityName);
        }
        yield return actions.Count > 0 ? actions[services.Random.Next(actions.Count)] : null;

        void AddUses(UnitPosition position, ActiveAbilityType type)
        {
            foreach (var target in services.Query.GetValidTargets(unit, position, type).AllTargets) actions.Add(new(position, target, type));
        }
    }
}
