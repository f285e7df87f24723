/*
 * Creates the guild and guild quest progressions when they are first asked for, keeps each in its
 * getter's field, and gives each the callbacks that connect it to other features and pass on new
 * config.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    IGuildProgression guildProgression { get; }
    IGuildQuestProgression guildQuestProgression { get; }
}

public partial class UserProgression
{
    private GuildProgression Guilds => field ??= Make(
        () => new GuildProgression(
            Data.guilds, guildBossProgression, resourceProgression, playerProgression, UpgradeProgression, _services, Config.guilds, Config.globalValues,
            _rules.Global.guild?.guildLevelsConfig, _contacts.Channels, FeatureUnlocker, LootProgression, InboxProgression, guildQuestProgression),
        it => new()
        {
            Meet = () => it.Init(GuildWarsSharedStateFetcher),
            Config = config => it.UpdateConfig(config.guilds, config.globalValues),
            GlobalConfig = config => it.UpdateGlobalConfig(config.guild?.guildLevelsConfig),
        });

    /// <summary>Kept in a field of its own, so that tests can replace it.</summary>
    public IGuildProgression guildProgression => field ??= Guilds;

    public IGuildQuestProgression guildQuestProgression => field ??= Make(
        () => new GuildQuestProgression(),
        it => new()
        {
            Meet = () =>
            {
                // The guild is handed over here and not when the quest object is created, because
                // creating Guilds already asks for guildQuestProgression. Asking for the guild in
                // the create step would make the two getters call each other without end.
                it.Init(_services, guildProgression, _rules.Global.guild?.quests, FeatureUnlocker, QuestTasks, LootProgression);
                _questEvents.AddQuestEventsInstance(QuestOwnerType.Guild, it);
            },
            GlobalConfig = config => it.UpdateConfig(config.guild?.quests),
        });
}
