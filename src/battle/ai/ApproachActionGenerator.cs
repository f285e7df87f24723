using KalnCore;

namespace KalnBattle.AI;

/// <summary>
/// Moves a unit closer to the enemies before the first attack of the battle. A side that waits can attack first whatever has come within its reach. So only the
/// hardiest unit of the computer goes there; the others stay where they would lose little, but near enough to strike back. After "Turns" turns all units
/// approach, whatever the risk, because two waiting sides would never meet. The weights of <see cref="UtilityType.FirstBlow"/> hold these settings: "Turns",
/// "Risk" (the loss that a unit accepts, in percent of its health), "Behind", and the names of abilities whose owners are worth most among others. Such an
/// owner never goes first and accepts no loss, however hardy it is; if it has a ranged weapon, it also stays behind the others for "Behind" turns unless
/// enemies come to it.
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

    /// <summary>Leaves out the positions that are more dangerous than the current one for a ranged unit that has to stay behind the others.</summary>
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

    /// <summary>Armour counts five times, because it weakens every hit of an attack.</summary>
    private (bool LeadsOthers, int Health) GetHardiness(IEntity unit) =>
        (!PassiveFollowers.Exists(unit.HasTriggeredAbility) && !ActiveFollowers.Exists(unit.HasActiveAbility), unit.GetStat(StatType.Health, StatPart.Current) + 5 * unit.GetStat(StatType.FixedArmor, StatPart.Current));
}
