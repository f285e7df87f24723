using KalnCore;

namespace KalnBattle.AI;

/// <summary>
/// How enemies come closer before the first blow. Whoever waits for them would strike first at all who had come within reach, so only the hardiest goes
/// there; the others stay where they can lose little, and near enough to answer. After some turns all come, whatever awaits them: two sides could wait for
/// each other for ever. The weights of <see cref="UtilityType.FirstBlow"/> tell how many "Turns", and which "Risk" is little, in percent of a unit's health;
/// those named after abilities, who lets others go ahead and risks nothing, however hardy he is: he is worth most among them. If he can shoot, he also
/// stays behind them for the turns of "Behind", unless enemies come to him.
/// </summary>
public sealed class ApproachActionGenerator(AiServices services, MovementActionGenerator movement) : IActionGenerator
{
    private readonly Threats _threats = new(services.State, services.Query);
    private readonly UtilityConfig _weights = services.UtilitiesDatabase.GetUtilityConfig(UtilityType.FirstBlow, UtilityConfigCollectionType.Default);
    private List<TriggeredAbilityType> PassiveFollowers => field ??= Find<TriggeredAbilityType>();
    private List<ActiveAbilityType> ActiveFollowers => field ??= Find<ActiveAbilityType>();

    private List<T> Find<T>() where T : struct, Enum => [.. from name in _weights.Keys where Enum.IsDefined(typeof(T), name) select Enum.Parse<T>(name)];

    public IEnumerator<UnitAction?> GenerateActions(
        IEntity unit, UnitPosition startPosition, List<UnitPosition> positions, UtilityDefinition? overrideUtility) =>
        movement.GenerateActions(unit, startPosition, IsPatient(unit) ? FindSafe(unit, startPosition, positions) : positions, overrideUtility);

    /// <summary>From where the unit may do anything at all.</summary>
    public List<UnitPosition> KeepBehind(IEntity unit, List<UnitPosition> positions)
    {
        var state = services.State;
        var player = unit.GetCurrentOwnerEntityId();
        if (!unit.HasRangedWeapon() || GetHardiness(unit).LeadsOthers || state.Get(player)?.GetPlayerComponent()?.Type != PlayerType.AI
            || state.GetMatchTurn().GetAmountOfTurnsStartedByPlayer(player) > _weights.Get("Behind")
            || !state.GetPool(EntityPool.AliveUnits).Any(friend => friend.GetCurrentOwnerEntityId() == player && Approaches(friend) && GetHardiness(friend).LeadsOthers)) return positions;
        _threats.Forget();
        var most = _threats.GetExpectedLoss(unit, unit.GetUnitPosition(state));
        var behind = positions.FindAll(position => _threats.GetExpectedLoss(unit, position) <= most);
        return behind.Count > 0 ? behind : positions;
    }

    private bool IsPatient(IEntity unit)
    {
        var state = services.State;
        var player = unit.GetCurrentOwnerEntityId();
        if (state.GetMatchTurn().GetAmountOfTurnsStartedByPlayer(player) > _weights.Get("Turns")) return false;
        if (!Approaches(unit) || state.Get(player)?.GetPlayerComponent()?.Type != PlayerType.AI) return false;
        if (HasFallen(player)) return false;
        bool isHardiest = true;
        foreach (var friend in state.GetPool(EntityPool.AliveUnits))
        {
            if (friend.GetCurrentOwnerEntityId() != player) continue;
            if (friend.GetStat(StatType.Health, StatPart.Missing) > 0) return false;
            if (Approaches(friend) && (GetHardiness(friend), unit.Id.CompareTo(friend.Id)).CompareTo((GetHardiness(unit), 0)) > 0) isHardiest = false;
        }
        return !isHardiest;
    }

    private bool HasFallen(EntityId player) => services.State.GetPool(EntityPool.DeadUnits).Any(unit => unit.GetCurrentOwnerEntityId() == player && Approaches(unit));

    private List<UnitPosition> FindSafe(IEntity unit, UnitPosition start, List<UnitPosition> positions)
    {
        _threats.Forget();
        var risk = GetHardiness(unit).LeadsOthers ? (Fix64)_weights.Get("Risk") / 100 : Fix64.Zero;
        var most = Fix64.Max(risk, _threats.GetExpectedLoss(unit, start));
        return positions.FindAll(position => _threats.GetExpectedLoss(unit, position) <= most);
    }

    private static bool Approaches(IEntity unit) => !unit.HasTrait(UnitTrait.Summon) && !unit.HasTrait(UnitTrait.Object) && !unit.IsNonAttacking();

    /// <summary>Armour weakens every hit of a blow.</summary>
    private (bool LeadsOthers, int Health) GetHardiness(IEntity unit) =>
        (!PassiveFollowers.Exists(unit.HasTriggeredAbility) && !ActiveFollowers.Exists(unit.HasActiveAbility), unit.GetStat(StatType.Health, StatPart.Current) + 5 * unit.GetStat(StatType.FixedArmor, StatPart.Current));
}
