/*
 * Holds the opponents that the arena offers and turns their stored teams into unit models. Lineups
 * contain unit ids, while the units and items behind them are in dictionaries of the same
 * opponent. The lineup methods look the ids up there, wrap a found unit in a PvpUnitModel together
 * with the opponent's items, and log an error for an unknown id instead of throwing.
 * GetPublicProfileLineupPower builds on both of them.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>An opponent that the arena offers, with the points that can be won and lost.</summary>
public class PvpEncounterProgressionData
{
    public PvpEncounterId encounterId;
    public int ratingGain;
    public int ratingLoss;
    public int reducedRatingLoss;
    public string? boardId;
    public int spawnPointsSet;
    public PvpOpponentProgressionData opponent = new();
}

/// <summary>Another player's team, for the computer to play.</summary>
public class PvpOpponentProgressionData
{
    public string? userId;
    public string? displayName;
    public AvatarData avatar;
    public string? titleId;
    public int rating;
    public int level;
    /// <summary>
    /// The methods of this class read publicProfileLineup; this team takes part when a caller
    /// passes it as overrideLineup.
    /// </summary>
    public List<string> lineup = [];
    public string? machineOfWarLineup;
    /// <summary>The team that defends against other players.</summary>
    public List<string> publicProfileLineup = [];
    public string? publicProfileMachineOfWarLineup;
    public Dictionary<ItemUID, IItemInstanceProgressData> items = [];
    public Dictionary<string, IUnitProgressData> units { get; set; } = [];
    public int position;

    /// <summary>
    /// Replaces a unit already stored under this id.
    /// </summary>
    public void AddUnit(string unitId, IUnitProgressData unit) => units[unitId] = unit;
    public NullableRef<IUnitProgressData> GetUnit(string unitId) => new(units.GetValueOrDefault(unitId));
    public IEnumerable<string> GetKnownUnitIds() => units.Keys;

    /// <summary>Returns the team. Units that the opponent does not have are left out.</summary>
    /// <param name="overrideLineup">The team to use; null for the opponent's own one.</param>
    public List<IUnitModel> GetPublicProfileLineup(
        IUnitProgression unitProgression, IItemProgression itemProgression, IKalnLogger logger, List<string>? overrideLineup = null)
    {
        List<IUnitModel> models = [];
        // Keeps the order of the lineup. An unknown id makes the result shorter, so an index in it
        // may not match the lineup's. An empty override gives an empty team, as the fallback
        // applies to null alone.
        foreach (string unitId in overrideLineup ?? publicProfileLineup)
        {
            if (units.TryGetValue(unitId, out IUnitProgressData? unit)) models.Add(new PvpUnitModel(unit, items, unitProgression, itemProgression, logger));
            else LogUnknown(logger, nameof(GetPublicProfileLineup), "unitId", unitId);
        }
        return models;
    }

    /// <inheritdoc cref="GetPublicProfileLineup"/>
    public IUnitModel? GetPublicProfileMachineOfWarLineup(
        IUnitProgression unitProgression, IItemProgression itemProgression, IKalnLogger logger, string? overrideLineup = null)
    {
        string? id = overrideLineup ?? publicProfileMachineOfWarLineup;
        // No id means that the opponent has no machine of war, which is normal and not logged,
        // unlike an id that is not in units.
        if (string.IsNullOrEmpty(id)) return null;
        if (units.TryGetValue(id, out IUnitProgressData? unit)) return new PvpUnitModel(unit, items, unitProgression, itemProgression, logger);
        LogUnknown(logger, nameof(GetPublicProfileMachineOfWarLineup), "machineOfWarUnitId", id);
        return null;
    }

    /// <summary>
    /// Rates the opponent's own team, without overrides. Unknown units are missing from the models
    /// and so add nothing.
    /// </summary>
    public int GetPublicProfileLineupPower(IUnitProgression unitProgression, IItemProgression itemProgression, IKalnLogger logger, bool includeMachineOfWar) => (
        GetPublicProfileLineup(unitProgression, itemProgression, logger),
        includeMachineOfWar ? GetPublicProfileMachineOfWarLineup(unitProgression, itemProgression, logger) : null).GetLineupPower();

    private void LogUnknown(IKalnLogger logger, string operation, string key, string id) => logger.Log(
        $"PvpOpponentProgressionData.{operation}: unknown unitId", LogTopic.PvP, LogLevel.Error,
        StackDict.New(key, id, "knownUnits", $"[{string.Join(", ", GetKnownUnitIds())}]"));
}
