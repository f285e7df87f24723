/*
 * Passes experiment calls on to the game event service without keeping any state.
 * ExperimentProgression depends only on the interface, so it needs no knowledge of that service.
 */
namespace KalnMeta;

/// <summary>Tells the server about the groups of experiments.</summary>
public interface IExperimentSynchronizer
{
    void AssignToExperimentGroup(string experimentId, int assignedGroupIndex, bool forcedIntoControlGroup, bool isCheat);
    void Debug_GetAllExperiments(EventCallback<GetAllExperimentsResponseDto>? callback);
    void AcknowledgeExperimentGroup(string experimentId, int groupIndex);
}

public class ExperimentSynchronizer(IGameEventService gameEventService) : IExperimentSynchronizer
{
    /// <summary>
    /// Here a negative index means leaving the experiment, and it is passed on unchanged.
    /// </summary>
    public void AssignToExperimentGroup(string experimentId, int assignedGroupIndex, bool forcedIntoControlGroup, bool isCheat) =>
        gameEventService.AssignToExperimentGroup(experimentId, assignedGroupIndex, forcedIntoControlGroup, isCheat);
    /// <summary>
    /// The service has this request under a Cheat name; its answer goes straight to the caller's
    /// callback.
    /// </summary>
    public void Debug_GetAllExperiments(EventCallback<GetAllExperimentsResponseDto>? callback) => gameEventService.Cheat_GetAllExperiments(callback);
    public void AcknowledgeExperimentGroup(string experimentId, int groupIndex) => gameEventService.AcknowledgeExperimentGroup(experimentId, groupIndex);
}
