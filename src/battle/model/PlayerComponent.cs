using Newtonsoft.Json;
using UnitToSpawn = KalnBattle.UnitSpawningOverTimeConfiguration.UnitToSpawn;

namespace KalnBattle;

public sealed class PlayerComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(PlayerComponent)];

    public PlayerId PlayerId;
    public string Name = "";
    public PlayerType Type;
    public TeamId TeamId;
    public bool Surrendered;

    /// <summary>The player's own units that are in play, in the order in which they were added.</summary>
    public List<EntityId> UnitIds = [];

    public List<EntityId> RemovedUnitIds = [];

    /// <summary>The player's own units that another player controls for a time.</summary>
    public List<EntityId> TemporarilyNotOwnedUnitIds = [];

    /// <summary>Other players' units that this one controls for a time.</summary>
    public List<EntityId> TemporarilyOwnedUnitIds = [];

    // A cache, which is no part of the battle's state and so not compared or saved.
    [JsonIgnore] private List<EntityId> _currentlyOwnedUnitIdsCache = [];

    /// <summary>The units to come, by turn.</summary>
    public OrderedDictionary<int, Wave> Waves = [];

    /// <summary>How many turns earlier than configured the waves come.</summary>
    public int SpawnPerTurnSkip;

    public int? AverageUnitLevel;
    public int Ammo;
    public int UsedAmmo;
    public EntityId MachineId;

    /// <summary>The rarity of the units that the player drafts.</summary>
    public Rarity? CurrentRarity;

    public int InitialReinforcementShield;
    public int NewReinforcementShield;
    public int Score;
    public OrderedDictionary<ScoreEventType, int> ScoreByEventType = [];
    public List<VictoryPointsEntry> VictoryPointsEntries = [];

    public List<EntityId> OriginallyOwnedUnitIds => UnitIds;

    /// <summary>The units that the player controls now. The next call overwrites the list.</summary>
    public List<EntityId> CurrentlyOwnedUnitIds
    {
        get
        {
            var ids = _currentlyOwnedUnitIdsCache;
            ids.Clear();
            ids.AddRange(UnitIds);
            ids.AddRange(TemporarilyOwnedUnitIds);
            if (TemporarilyNotOwnedUnitIds.Count > 0)
                for (var i = ids.Count - 1; i >= 0; i--)
                    if (TemporarilyNotOwnedUnitIds.Contains(ids[i]))
                        ids.RemoveAt(i);
            return ids;
        }
    }

    public override ComponentId GetComponentId() => ComponentId;

    public int GetTotalVictoryPoints()
    {
        var total = 0;
        foreach (var entry in VictoryPointsEntries) total += entry.Amount;
        return total;
    }

    public void AddVictoryPoints(VictoryPointSourceType source, int amount) => VictoryPointsEntries.Add(new(source, amount));

    /// <summary>Takes back the first award of the source.</summary>
    public void RemoveVictoryPoints(VictoryPointSourceType source)
    {
        var index = VictoryPointsEntries.FindIndex(entry => entry.Source == source);
        if (index >= 0) VictoryPointsEntries.RemoveAt(index);
    }

    public void AddScore(ScoreEventType scoreEventType, int score)
    {
        Score += score;
        ScoreByEventType[scoreEventType] = ScoreByEventType.GetValueOrDefault(scoreEventType) + score;
    }

    /// <summary>The wave of the turn, created if there is none.</summary>
    public Wave AddOrCreateWave(int turn)
    {
        if (!Waves.TryGetValue(turn, out var wave)) Waves.Add(turn, wave = new());
        return wave;
    }

    public void AddUnitToSpawnInTurn(int turn, UnitToSpawn unitToSpawn) => AddOrCreateWave(turn).RemainingSpawns.Add(unitToSpawn);
    public void SetWaveIndex(int turn, int index) => AddOrCreateWave(turn).Index = index;
    public void AddUnitToWave(int turn, IEntity unit) => AddOrCreateWave(turn).SpawnedUnits.Add(unit.Id);
    public void AddUnitForCompleteWave(int turn, UnitToSpawn unitToSpawn) => AddOrCreateWave(turn).CompleteSpawns.Add(unitToSpawn);
    public void AddRarity(int turn, Rarity valueUpgradeToRarity) => AddOrCreateWave(turn).UpgradeRarity = valueUpgradeToRarity;

    /// <summary>The units that were due by the player's given turn but have not come, each with the turn of its wave.</summary>
    public List<(int Turn, UnitToSpawn Unit)> GetPendingOrQueuedSpawnsUntilTurn(int turn)
    {
        var pending = new List<(int, UnitToSpawn)>();
        foreach (var (waveTurn, wave) in Waves)
            if (waveTurn <= SpawnPerTurnSkip + turn)
                foreach (var unit in wave.RemainingSpawns)
                    pending.Add((waveTurn, unit));
        return pending;
    }

    public bool HasPendingOrQueuedSpawnsUntilTurn(int turn)
    {
        foreach (var (waveTurn, wave) in Waves)
            if (waveTurn <= SpawnPerTurnSkip + turn && wave.RemainingSpawns.Count > 0)
                return true;
        return false;
    }

    /// <summary>Takes the unit from the last wave that has it.</summary>
    public void ConsumeSpawnPerTurn(UnitToSpawn unitSpawned) => Consume(unitSpawned, wave => wave.RemainingSpawns);

    /// <inheritdoc cref="ConsumeSpawnPerTurn"/>
    public void ConsumeCompleteSpawnPerTurn(UnitToSpawn unitSpawned) => Consume(unitSpawned, wave => wave.CompleteSpawns);

    public bool HasPendingUnitsToSpawn()
    {
        foreach (var (_, wave) in Waves)
            if (!wave.HasSpawnedAllUnits)
                return true;
        return false;
    }

    public int? GetWaveIndexOfUnit(EntityId unitId)
    {
        foreach (var (_, wave) in Waves)
            if (wave.SpawnedUnits.Contains(unitId))
                return wave.Index;
        return null;
    }

    /// <summary>Whether the player has units of its own in play, not counting summons and objects unless asked to.</summary>
    public bool HasOriginallyOwnedUnits(IMatchState state, bool countSummons, bool countObjects)
    {
        foreach (var unitId in UnitIds)
        {
            if (state.Get(unitId) is not { } entity) continue;
            var unit = entity.GetComponent<UnitComponent>();
            if ((countObjects || !unit.HasTrait(UnitTrait.Object) && !unit.HasTrait(UnitTrait.Steppable)) &&
                (countSummons || !unit.HasTrait(UnitTrait.Summon)))
                return true;
        }
        return false;
    }

    public override IComponent Copy()
    {
        var copy = (PlayerComponent)base.Copy();
        copy.Waves = [];
        foreach (var (turn, wave) in Waves) copy.Waves.Add(turn, wave.Copy());
        copy.VictoryPointsEntries = [.. VictoryPointsEntries];
        copy.UnitIds = [.. UnitIds];
        copy.TemporarilyOwnedUnitIds = [.. TemporarilyOwnedUnitIds];
        copy.TemporarilyNotOwnedUnitIds = [.. TemporarilyNotOwnedUnitIds];
        copy.RemovedUnitIds = [.. RemovedUnitIds];
        copy.ScoreByEventType = new(ScoreByEventType);
        copy._currentlyOwnedUnitIdsCache = [];
        return copy;
    }

    public override string ToString() => $"[Units Ids:{string.Join(',', UnitIds)}]";

    private void Consume(UnitToSpawn unit, Func<Wave, List<UnitToSpawn>> spawnsOf)
    {
        for (var i = Waves.Count - 1; i >= 0; i--)
            if (spawnsOf(Waves.GetAt(i).Value).Remove(unit))
                return;
    }

    public sealed class Wave
    {
        public int Index;
        public bool IsComplete;
        public List<EntityId> SpawnedUnits = [];
        public List<UnitToSpawn> RemainingSpawns = [];

        /// <summary>The units that come when the wave is completed.</summary>
        public List<UnitToSpawn> CompleteSpawns = [];

        /// <summary>The rarity to which the wave raises the player.</summary>
        public Rarity? UpgradeRarity;

        public bool HasStarted;

        public bool HasSpawnedAllUnits => RemainingSpawns.Count == 0;

        public Wave Copy()
        {
            var copy = (Wave)MemberwiseClone();
            copy.SpawnedUnits = [.. SpawnedUnits];
            copy.RemainingSpawns = [.. RemainingSpawns];
            copy.CompleteSpawns = [.. CompleteSpawns];
            return copy;
        }
    }

    public readonly record struct VictoryPointsEntry(VictoryPointSourceType Source, int Amount)
    {
        public override string ToString() => $"{Source}: {Amount} Point";
    }
}
