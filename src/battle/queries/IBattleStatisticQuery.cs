namespace KalnBattle;

/// <summary>
/// Statistics of a battle for the human player: losses, damage, kills and score. The player's main units are the heroes. Machines, summoned units and dead units count only where the method's name says so.
/// </summary>
public interface IBattleStatisticQuery
{
    TeamId GetHumanPlayerTeamId();

    /// <summary>The health of the main units by unit id, up to their initial health. The first unit of each id counts.</summary>
    OrderedDictionary<string, int> GetMainUnitsHealth();

    /// <inheritdoc cref="GetMainUnitsHealth"/>
    OrderedDictionary<string, int> GetMainUnitsHealthPct();

    /// <summary>The damage that the main units have dealt by unit id, including machines.</summary>
    OrderedDictionary<string, int> GetMainUnitsDamageDealt();

    /// <summary>The number of uses of each ability, by unit id.</summary>
    OrderedDictionary<string, List<int>> GetUsedAbilitiesPerUnit(EntityId playerId);

    int GetAmountOfAbilitiesUsedByUnitsAndMachines(List<IUnitFilter>? unitFilters);
    int GetAmountOfMainUnitsDeadOfPlayer();
    int GetTurnsStartedByPlayer();

    /// <summary>Whether the player left or restarted the battle before it was decided.</summary>
    bool WasBrokenOff();

    int GetAmountOfUnitsDefeatedByUnitsAndMachines(List<IUnitFilter>? unitFilters);

    /// <summary>The number of defeated units, whichever unit or machine has defeated them.</summary>
    int GetAmountOfUnitsDefeatedByUnitsAndMachines(List<IDefeatCircumstanceFilter>? defeatFilters);

    int GetAmountOfUnitsDefeatedByRangedAttacks();
    int GetAmountOfUnitsAndMachinesDeployed(List<IUnitFilter>? unitFilters);
    int GetTotalDamageReceivedByMainUnits();
    int GetAmountOfSummonedUnitsAndMachinesOfPlayer();
    int GetTotalAmountUnitsGotHealed();

    /// <summary>The repaired armour in points.</summary>
    int GetTotalAmountUnitsGotRepaired();

    int GetTotalDamageDealtByUnitsAndMachines(DamageEventFilters filters);
    int GetTotalHitsDealtByUnitsAndMachines(DamageEventFilters filters);
    int GetTotalAttacksDealtByUnitsAndMachines();
    int GetTotalOverKillsDealtByUnitsAndMachines();
    int GetTotalBlocksMadeByUnitsAndMachines(List<IUnitFilter>? unitFilters);
    int GetTotalTilesMoved();
    List<string> GetAliveMainUnitIdsOfPlayer(bool includeMachines);
    List<string> GetAllMainUnitIdsOfPlayer();
    List<string> GetLineupOfPlayer();

    /// <summary>The same as <see cref="GetLineupOfPlayer"/>, but with the machines.</summary>
    List<string> GetLineupWithUnitsAndMachinesOfPlayer();

    /// <summary>Returns all units and machines, dead or alive. The lists come from the pool, and the caller has to return them.</summary>
    void PutPlayerAndEnemyUnits(
        out List<IEntity> playerUnits, out List<IEntity> enemyUnits, out IEntity? playerMachine, out IEntity? enemyMachine,
        bool playerUnitsIncludeNonHeroes, bool enemyUnitsIncludeNonHeroes);

    /// <param name="defeatedBy">A filter for the units that have defeated them.</param>
    List<string> GetIdsOfDefeatedUnits(IUnitFilter? defeatedBy = null);

    /// <inheritdoc cref="GetIdsOfDefeatedUnits"/>
    int GetDefeatedUnitsCount(IUnitFilter? defeatedBy = null);

    int GetHumanPlayerAmmoUsed();
    int GetHumanPlayerNewReinforcementShield();
    int GetHumanPlayerScore();
    int GetHumanPlayerScoreByType(ScoreEventType type);
}

/// <summary>The health of a unit at the end of a battle.</summary>
public struct BattleEndHealth
{
    public string unitId;
    public int startHP;
    public int remainingHp;
    public bool isBoss;
    public bool hasFled;
}
