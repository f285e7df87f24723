/*
 * Lists the experiments that a server knows, with a toggle for each group, and the player's
 * segments below them. Opening the panel sends a request; the answer goes into _experiments, and
 * then ShowAnew is called. The toggles ask the player's progression for their state, while a tap
 * goes through Assign, which can also move the player in other experiments.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>Puts the player into groups of experiments and into segments, which need a server.</summary>
public sealed class DebugExperimentMenu : DebugPanel
{
    private const string Dev = "dev";
    /// <summary>
    /// Control is the index of the first group, where the other experiments go when a group of the
    /// developers' one is chosen. Nowhere is no index of a group and is passed to leave an
    /// experiment.
    /// </summary>
    private const int Control = 0, Nowhere = -1;

    /// <summary>
    /// Null until an answer with a list has come. Assign can rely on it, as its toggles are made
    /// only from this list.
    /// </summary>
    private List<ExperimentConfigurationDto>? _experiments;
    private string _group = "", _lock = "";

    public override string Name => "Experiments";
    public override int Order => 47;
    public override bool IsThere => Local.Services.localBackend == null;

    private IExperimentProgression Experiments => Menus.Player.ExperimentProgression;
    private IDebugProgression Segments => Menus.Player.DebugProgression;

    public override IEnumerable<DebugElement> Elements
    {
        get
        {
            List<DebugElement> all = [new DebugButton("Ask for the experiments", RequestExperiments),
                new DebugButton("Any group of each", Experiments.Cheat_SetRandomExperimentGroups)];
            if (_experiments is { Count: > 0 }) all.Add(new DebugHeading("Experiments:"));
            foreach (var experiment in _experiments ?? [])
            {
                all.Add(new DebugHeading(experiment.experimentId));
                foreach (var (index, group) in (experiment.experimentGroups ?? []).Index())
                {
                    all.Add(new DebugToggle($"{experiment.experimentId} {index}", () => Experiments.IsAssignedToExperimentGroup(experiment.experimentId, index), isOn => Assign(experiment, index, isOn))
                    {
                        Note = $"{group.description} Weight: {group.weight}. New player weight: {group.newPlayerWeight}",
                    });
                }
            }
            all.Add(new DebugToggle("Always come into these groups", () => Menus.Settings.GetExperimentsOverrides() != null, isOn => Menus.Settings.SetExperimentsOverrides(isOn ? GetGroups() : null))
            {
                Note = "Whoever plays on this device, from the next start on",
            });
            all.AddRange(
            [
                new DebugHeading("Segmentation:"),
                new DebugText(() => "Copy values from the Locks sheet.\nGroupId maps to lockConfigGroupId and LockId to lockId.\nLockId can be empty."),
                new DebugInput("GroupId:", () => _group, text => _group = text), new DebugInput("LockId:", () => _lock, text => _lock = text),
                new DebugButton("SET", () =>
                {
                    // Without a group nothing happens. An empty lock is passed as null, not as an
                    // empty text.
                    if (_group != "") Segments.AssignSegmentGroup(_group, _lock == "" ? null : _lock);
                }),
                new DebugHeading("Current"),
            ]);
            all.AddRange(Segments.GetSegments().Select(segment => new DebugButton($"X {segment.Key}: {segment.Value}", () => Segments.RemoveSegmentGroup(segment.Key))));
            return all;
        }
    }

    public override void HandleOnOpened() => RequestExperiments();

    /// <summary>Asks for the experiments. Until the answer comes, the previous ones are shown.</summary>
    private void RequestExperiments() => Experiments.Debug_GetAllExperiments((answer, _) =>
    {
        if (answer?.experiments is not { } experiments) return;
        _experiments = experiments;
        ShowAnew();
    });

    private ExperimentsOverrides GetGroups() => new()
    {
        experimentOverrides = Local.Data.experiment.experiments.ConvertAll(it => new ExperimentOverride { experimentId = it.experimentId!, groupIndex = it.groupIndex }),
    };

    /// <summary>Puts the player into a group. The developers' experiment and all others exclude each other, and only the former can be left.</summary>
    private void Assign(ExperimentConfigurationDto experiment, int group, bool isOn)
    {
        var isDev = experiment.experimentId == Dev;
        // Switching off counts only for the developers' experiment. For another one, a tap on the
        // chosen group 2 turns false into true here, so 2 is assigned again instead of -1.
        isOn |= !isDev;
        Experiments.Cheat_AssignToGroup(experiment.experimentId, isOn ? group : Nowhere);
        // If the developers' experiment is left, isOn is false and the filter lets none through.
        // Choosing its group 1 puts the others into group 0. Choosing group 2 elsewhere takes the
        // player out of it; group 0 elsewhere does not, as the two can stand together.
        foreach (var other in _experiments!.Where(it => it != experiment && isOn))
        {
            if (isDev) Experiments.Cheat_AssignToGroup(other.experimentId, Control);
            else if (group != Control && other.experimentId == Dev) Experiments.Cheat_AssignToGroup(Dev, Nowhere);
        }
        // Comes after the assignments, so that it meets the final groups.
        Experiments.Debug_SyncGameConfigState();
    }
}
