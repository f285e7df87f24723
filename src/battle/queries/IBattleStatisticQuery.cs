namespace KalnBattle;

/// <summary>
/// How a battle went for the human player: losses, damage, kills, score. The player's main units are the heroes; machines, summons and the
/// dead are counted where the names say so.
/// </summary>
public interface IBattleStatisticQuery
{
    TeamId GetHumanPlayerTeamId();

    /// <summary>By unit id; the first unit of an id counts. Health above the initial one is left out.</summary>
    OrderedDictionary<string, int> GetMainUnitsHealth();

    /// <inheritdoc cref="GetMainUnitsHealth"/>
    OrderedDictionary<string, int> GetMainUnitsHealthPct();

    /// <summary>By unit id, machines too.</summary>
    OrderedDictionary<string, int> GetMainUnitsDamageDealt();

    /// <summary>By unit id, how often each ability was used.</summary>
    OrderedDictionary<string, List<int>> GetUsedAbilitiesPerUnit(EntityId playerId);

    int GetAmountOfAbilitiesUsedByUnitsAndMachines(List<IUnitFilter>? unitFilters);
    int GetAmountOfMainUnitsDeadOfPlayer();
    int GetTurnsStartedByPlayer();

    /// <summary>The player left it, or began anew, before anybody had won.</summary>
    bool WasBrokenOff();

    int GetAmountOfUnitsDefeatedByUnitsAndMachines(List<IUnitFilter>? unitFilters);

    /// <summary>Whoever defeated them.</summary>
    int GetAmountOfUnitsDefeatedByUnitsAndMachines(List<IDefeatCircumstanceFilter>? defeatFilters);

    int GetAmountOfUnitsDefeatedByRangedAttacks();
    int GetAmountOfUnitsAndMachinesDeployed(List<IUnitFilter>? unitFilters);
    int GetTotalDamageReceivedByMainUnits();
    int GetAmountOfSummonedUnitsAndMachinesOfPlayer();
    int GetTotalAmountUnitsGotHealed();

    /// <summary>In points of armour.</summary>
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

    /// <summary>As <see cref="GetLineupOfPlayer"/>, with the machines of war.</summary>
    List<string> GetLineupWithUnitsAndMachinesOfPlayer();

    /// <summary>Dead units too. The lists come from the pool, and the caller gives them back.</summary>
    void PutPlayerAndEnemyUnits(
        out List<IEntity> playerUnits, out List<IEntity> enemyUnits, out IEntity? playerMachine, out IEntity? enemyMachine,
        bool playerUnitsIncludeNonHeroes, bool enemyUnitsIncludeNonHeroes);

    /// <param name="defeatedBy">What those who did it have to match.</param>
    List<string> GetIdsOfDefeatedUnits(IUnitFilter? defeatedBy = null);

    /// <inheritdoc cref="GetIdsOfDefeatedUnits"/>
    int GetDefeatedUnitsCount(IUnitFilter? defeatedBy = null);

    int GetHumanPlayerAmmoUsed();
    int GetHumanPlayerNewReinforcementShield();
    int GetHumanPlayerScore();
    int GetHumanPlayerScoreByType(ScoreEventType type);
}

/// <summary>A unit at the end of a battle.</summary>
public struct BattleEndHealth
{
    public string unitId;
    public int startHP;
    public int remainingHp;
    public bool isBoss;
    public bool hasFled;
}
