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

    public IGuildWarPhaseProgression GetWarPhaseProgressionNoMatterTheState() => guildWarPhaseProgression;
    public IGuildWarPreparationPhaseProgression GetPrepPhaseProgressionNoMatterTheState() => guildWarPreparationPhaseProgression;
}
