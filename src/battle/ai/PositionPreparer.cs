namespace KalnBattle.AI;

/// <summary>
/// Asks in one what-if all that playbooks will want to know of a unit's abilities at a position. To set a what-if up costs more than the
/// answers, and those are remembered until the battle changes.
/// </summary>
public sealed class PositionPreparer(IOperationProcessor processor, IBattleQuery query)
{
    private List<UnitPosition>? _positions;
    private bool[] _isPrepared = [];

    /// <param name="positions">The list of one decision.</param>
    public void Prepare(IEntity unit, List<UnitPosition> positions, int index)
    {
        if (_positions != positions) (_positions, _isPrepared) = (positions, new bool[positions.Count]);
        if (_isPrepared[index]) return;
        _isPrepared[index] = true;
        var position = positions[index];
        processor.SimulateEffects(unit, position, () =>
        {
            foreach (var ability in unit.GetComponent<ActiveAbilityComponent>().Abilities)
            {
                if (!ability.CanCurrentlyBeUsed || !query.HasValidTargets(unit, position, ability.AbilityName)) continue;
                if (ability.AbilityName != unit.GetNormalAttackType()) continue;
                foreach (var target in query.GetValidTargets(unit, position, ability.AbilityName).AllTargets)
                    query.GetNormalAttackPrediction(unit, target, position);
            }
            return true;
        });
    }
}
