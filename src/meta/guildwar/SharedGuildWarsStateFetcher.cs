namespace KalnMeta;

/// <summary>Knows which phase of a guild war it is.</summary>
public sealed class SharedGuildWarsStateFetcher(
    IGuildWarPhaseProgression guildWarPhaseProgression, IGuildWarPreparationPhaseProgression guildWarPreparationPhaseProgression)
{
    public (IGuildWarsSharedState? State, GuildWarsStatus Status) GetSharedGuildWarsState()
    {
        if (guildWarPreparationPhaseProgression.IsPreparationPhaseActive()) return (guildWarPreparationPhaseProgression, GuildWarsStatus.Preparation);
        return guildWarPhaseProgression.IsGuildWarActive() ? (guildWarPhaseProgression, GuildWarsStatus.War) : (null, GuildWarsStatus.None);
    }

    /// <summary>Whichever phase it is.</summary>
    public void Listen(IGuildWarsStateChangedListener listener, bool isOn)
    {
        foreach (var phase in (ReadOnlySpan<IGuildWarsSharedState>)[GetPrepPhaseProgressionNoMatterTheState(), GetWarPhaseProgressionNoMatterTheState()])
        {
            if (isOn) phase.RegisterStateChangeListener(listener);
            else phase.DeregisterStateChangeListener(listener);
        }
    }

    public IGuildWarPhaseProgression GetWarPhaseProgressionNoMatterTheState() => guildWarPhaseProgression;
    public IGuildWarPreparationPhaseProgression GetPrepPhaseProgressionNoMatterTheState() => guildWarPreparationPhaseProgression;
}
