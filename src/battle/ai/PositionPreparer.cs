namespace KalnBattle.AI;

/// <summary>
/// Calculates in one simulation the targets and predictions that playbooks will need for a unit at a position. The answers are cached until the battle changes.
/// Starting a simulation costs more than the answers themselves.
/// </summary>
public sealed class PositionPreparer(IOperationProcessor processor, IBattleQuery query)
{
    private List<UnitPosition>? _positions;
    private bool[] _isPrepared = [];

    /// <param name="positions">All positions of one decision. A new list starts a new preparation.</param>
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
