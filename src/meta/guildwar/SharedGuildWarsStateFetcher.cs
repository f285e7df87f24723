/*
 * Chooses between the two phase objects of a guild war, so that callers can read shared state
 * without knowing which phase runs. Preparation is asked first and wins if both report being
 * active.
 */
namespace KalnMeta;

/// <summary>Finds out which phase of a guild war is running.</summary>
public sealed class SharedGuildWarsStateFetcher(
    IGuildWarPhaseProgression guildWarPhaseProgression, IGuildWarPreparationPhaseProgression guildWarPreparationPhaseProgression)
{
    /// <summary>
    /// The state is null exactly when the status is None, so check either before using it.
    /// </summary>
    public (IGuildWarsSharedState? State, GuildWarsStatus Status) GetSharedGuildWarsState()
    {
        if (guildWarPreparationPhaseProgression.IsPreparationPhaseActive()) return (guildWarPreparationPhaseProgression, GuildWarsStatus.Preparation);
        return guildWarPhaseProgression.IsGuildWarActive() ? (guildWarPhaseProgression, GuildWarsStatus.War) : (null, GuildWarsStatus.None);
    }

    /// <summary>Adds or removes a listener for both phases.</summary>
    public void Listen(IGuildWarsStateChangedListener listener, bool isOn)
    {
        // Both phases are covered whichever is active, so a listener stays registered when
        // preparation gives way to war.
        foreach (var phase in (ReadOnlySpan<IGuildWarsSharedState>)[GetPrepPhaseProgressionNoMatterTheState(), GetWarPhaseProgressionNoMatterTheState()])
        {
            if (isOn) phase.RegisterStateChangeListener(listener);
            else phase.DeregisterStateChangeListener(listener);
        }
    }

    /// <summary>
    /// The object is returned even while its phase is inactive.
    /// </summary>
    public IGuildWarPhaseProgression GetWarPhaseProgressionNoMatterTheState() => guildWarPhaseProgression;
    public IGuildWarPreparationPhaseProgression GetPrepPhaseProgressionNoMatterTheState() => guildWarPreparationPhaseProgression;
}
