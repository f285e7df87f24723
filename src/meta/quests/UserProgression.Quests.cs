/*
 * Adds the quest progression to the player's features. It is built on first access, and the
 * callbacks given to Make set it up, pass on new configs, finish a sync and reset it.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    IQuestProgression questProgression { get; }
}

public partial class UserProgression
{
    private QuestTaskHandlerCollection QuestTasks => field ??= new(
        UnitProgression, guildProgression, playerProgression, UnitProgression, campaignProgressions, BattlePassProgression, _services.Logger);

    public IQuestProgression questProgression => field ??= Make(
        () => new QuestProgression(),
        it => new()
        {
            Meet = () =>
            {
                // Init comes before the registrations below, so that the progression has its data
                // and task handlers before quest events can reach it.
                it.Init(
                    Data.quests, _services, FeatureUnlocker, productsProgression, LootProgression, LiveEventsProgression, HeroReleaseEventProgression,
                    Config.quests, QuestTasks, BattlePassProgression);
                object[] counters = [it, guildQuestProgression, AchievementProgression, Trackers];
                // OfType drops null entries and objects that don't implement IQuestEventHandler,
                // so just real event handlers are added.
                foreach (IQuestEventHandler counter in counters.OfType<IQuestEventHandler>()) _questEventHandler.Add(counter);
                _questEvents.AddQuestEventsInstance(QuestOwnerType.Player, it);
            },
            Config = config => it.UpdateConfig(config.quests),
            Synced = it.PostSyncFromPlayerState,
            Reset = it.ResetUser,
        });
}
