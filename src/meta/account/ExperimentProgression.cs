/*
 * Keeps the player's experiment groups in the saved list in step with the server. Update, run each
 * frame, waits for the first player state, acknowledges new groups and then applies the
 * developer's overrides. Overrides and random groups both go through Cheat_AssignToGroup, which
 * changes the local list, tells the server and saves. Messages to the server pass through the
 * synchronizer.
 */
namespace KalnMeta;

/// <summary>The groups of experiments that the player is in.</summary>
public interface IExperimentProgression
{
    /// <summary>Called once a frame.</summary>
    void Update();
    bool IsAssignedToExperimentGroup(string experimentId, int groupIndex);

    /// <param name="groupIndex">The group; below 0 takes the player out of the experiment.</param>
    /// <returns>Whether anything has changed.</returns>
    bool Cheat_AssignToGroup(string experimentId, int groupIndex);
    void Cheat_SetRandomExperimentGroups();
    void Debug_GetAllExperiments(EventCallback<GetAllExperimentsResponseDto>? callback);
    void Debug_SyncGameConfigState();
}

/// <summary>Groups that a developer wants to be in.</summary>
public class ExperimentsOverrides
{
    public List<ExperimentOverride> experimentOverrides = [];
}

public class ExperimentOverride
{
    public string experimentId = "";
    /// <summary>
    /// Below 0 means that the developer wants to be out of the experiment.
    /// </summary>
    public int groupIndex;
}

public class GetAllExperimentsResponseDto
{
    public List<ExperimentConfigurationDto>? experiments;
}

public class ExperimentConfigurationDto
{
    public string experimentId = "";
    public int version;
    public List<ExperimentGroupConfigDto>? experimentGroups;
}

public class ExperimentGroupConfigDto
{
    public int weight;
    public int newPlayerWeight;
    public List<string>? gameConfigVariations;
    public string? description;
}

/// <param name="userProgressionData">Tells whether a state of the server has come yet.</param>
public sealed class ExperimentProgression(
    UserProgressionData userProgressionData, IExperimentSynchronizer experimentSynchronizer, ExperimentsOverrides? experimentsOverrides, IGameStateSyncer gameStateSyncer,
    IUserProgressionSave userProgressionSave) : IExperimentProgression
{
    /// <summary>
    /// Experiments for which an override has been tried. Update uses it to try each one once at
    /// most during the life of this object, instead of each frame.
    /// </summary>
    private readonly HashSet<string> _overridden = [];

    private List<ExperimentData> Experiments => userProgressionData.experiment.experiments;
    /// <summary>
    /// Gives null when the player is not in the experiment.
    /// </summary>
    private ExperimentData? Find(string experimentId) => Experiments.Find(experiment => experiment.experimentId == experimentId);

    public void Update()
    {
        // Before the first state has come, the list may not yet show the player's groups, so
        // neither acknowledgements nor overrides are handled.
        if (!userProgressionData.DidGetPlayerStateOnce()) return;
        foreach (ExperimentData experiment in Experiments)
        {
            // ExperimentData starts out as acknowledged, so only entries explicitly marked false
            // are reported.
            if (experiment.acknowledged) continue;
            experimentSynchronizer.AcknowledgeExperimentGroup(experiment.experimentId!, experiment.groupIndex);
            // Set before saving, so that the saved state holds the mark and the group is not
            // reported again in the next frame.
            experiment.acknowledged = true;
            userProgressionSave.Save(UserProgressionSaveType.All);
        }
        foreach (ExperimentOverride wished in experimentsOverrides?.experimentOverrides ?? [])
        {
            // The order of the two tests matters: an experiment already in the wished group is not
            // marked, so its override can still be applied if the group changes later.
            if (!IsAssignedToExperimentGroup(wished.experimentId, wished.groupIndex) && _overridden.Add(wished.experimentId)) Cheat_AssignToGroup(wished.experimentId, wished.groupIndex);
        }
    }

    /// <summary>
    /// An unknown experiment compares null with the number and gives false, even for a negative
    /// index.
    /// </summary>
    public bool IsAssignedToExperimentGroup(string experimentId, int groupIndex) => Find(experimentId)?.groupIndex == groupIndex;

    public bool Cheat_AssignToGroup(string experimentId, int groupIndex)
    {
        ExperimentData? held = Find(experimentId);
        // Stops when nothing would change: leaving an experiment the player is not in, or moving
        // from group 2 to group 2. After this line a negative index implies that held is not null.
        if (groupIndex < 0 ? held == null : held?.groupIndex == groupIndex) return false;
        if (groupIndex < 0) Experiments.Remove(held!);
        else if (held != null) held.groupIndex = groupIndex;
        else Experiments.Add(new() { experimentId = experimentId, groupIndex = groupIndex });
        // Sent for removals too, with the negative index telling the server to take the player
        // out.
        experimentSynchronizer.AssignToExperimentGroup(experimentId, groupIndex, forcedIntoControlGroup: false, isCheat: true);
        userProgressionSave.Save(UserProgressionSaveType.All);
        return true;
    }

    public void Cheat_SetRandomExperimentGroups() => Debug_GetAllExperiments((answer, _) =>
    {
        foreach (ExperimentConfigurationDto experiment in answer?.experiments ?? [])
        {
            // The remainder picks one of the groups, for example 7 % 3 gives group 1, and ignores
            // their weights. Experiments without groups are skipped, since a count of 0 can't be a
            // divisor. Each change is sent and saved by itself.
            if (experiment.experimentGroups is { Count: > 0 } groups) Cheat_AssignToGroup(experiment.experimentId, KalnCore.Seeds.Next() % groups.Count);
        }
    });

    public void Debug_GetAllExperiments(EventCallback<GetAllExperimentsResponseDto>? callback) => experimentSynchronizer.Debug_GetAllExperiments(callback);

    public void Debug_SyncGameConfigState()
    {
        KalnCore.QMLogger.LogDebug("Syncing GameConfigState");
        gameStateSyncer.SyncGameState();
    }
}
