/*
 * Keeps no quests itself: it reads and changes the Quests list of the current GuildState, which it
 * gets from IGuildProgression. Init has to come first. The player's progress leaves through
 * ClaimQuestChanges, which also chains the changes, and GetChangesFromNowOn lets a request for the
 * state collect those made while it was under way. ApplyGuildQuests adds them to the server's
 * answer, compares it with the held quests and then takes it over. Between such states the guild
 * events patch single quests, while ClaimQuest pays out and removes a quest before the server has
 * answered.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>The quests of the player's guild. The server decides which there are and counts what others do; the player's own deeds count at once. A claimed quest is removed.</summary>
public sealed class GuildQuestProgression : AQuestProgression<IGuildQuestData, IGuildQuestModel>, IGuildQuestProgression, IQuestChangeSource
{
    /// <summary>A change by the player that the server was told of, linked to the next one.</summary>
    private sealed class ToldChange(QuestChangeDto change)
    {
        public ToldChange? Next;
        private QuestChangeDto Change => change;

        /// <summary>
        /// Runs only when it is enumerated and reads Next at that time. If A was the last change at
        /// the call and B and C were told before the enumeration, it gives B and C.
        /// </summary>
        public IEnumerable<QuestChangeDto> GetLater()
        {
            for (ToldChange? told = Next; told != null; told = told.Next) yield return told.Change;
        }
    }

    /// <summary>
    /// These four are null until Init has run; even a look at the quests goes through
    /// _guildProgression.
    /// </summary>
    private IGuildProgression _guildProgression = null!;
    private ILootProgression _lootProgression = null!;
    private IQuestEventHandler _questEventHandler = null!;
    private Contract _contract = null!;
    /// <summary>Quests whose claim the server has not answered yet: it may still send them.</summary>
    private readonly HashSet<QuestId> _questsBeingClaimed = [];
    /// <summary>
    /// The last change. A request for the guild's state remembers the one at its start, and so finds all changes that the answer lacks. Earlier ones are freed by the garbage collector.
    /// </summary>
    private ToldChange _lastTold = new(default);

    public event Action<QuestId>? OnGuildQuestClaimedByGuild;
    public event Action<QuestId>? OnGuildQuestAdded;
    public event Action<QuestId>? OnGuildQuestUpdated;
    public event Action<string>? OnSyncWarning;

    public void Init(
        MetaServices services, IGuildProgression guildProgression, QuestsDto? guildQuestsConfig, IFeatureUnlocker featureUnlocker,
        IQuestTaskHandlerCollection questTaskHandlers, ILootProgression lootProgression)
    {
        (_guildProgression, _lootProgression, _questEventHandler) = (guildProgression, lootProgression, services.Quests);
        _contract = new(nameof(GuildQuestProgression), LogTopic.Quests, services.Logger);
        Init(services.Time, services.Logger, services.Save, featureUnlocker, questTaskHandlers, services.Server, QuestOwnerType.Guild);
        UpdateConfig(guildQuestsConfig);
    }

    /// <summary>
    /// In a guild this is the live list of its state, otherwise a new empty one. Additions and
    /// removals therefore go through the GuildState, as they would be lost in the empty list.
    /// </summary>
    private List<GuildQuestData> Quests => _guildProgression.GetCurrentGuildState()?.Quests ?? [];
    private static GuildQuestData? Find(GuildState? guildState, QuestId questId) => guildState?.Quests.Find(quest => quest.id == questId);

    protected override IGuildQuestData? GetQuestData(QuestId questId) => Find(_guildProgression.GetCurrentGuildState(), questId);
    protected override bool IsQuestSourceUnlocked() => _featureUnlocker.HasUnlockedGuildQuests();
    /// <summary>
    /// Finished tasks are looked at before the time limit, so a quest that was completed and has
    /// since expired can still be claimed.
    /// </summary>
    protected override QuestStatus GetBasicQuestStatus(IGuildQuestData questData) =>
        !HasUnfinishedTasks(questData) ? QuestStatus.FinishedButNotClaimed : IsQuestExpired(questData) ? QuestStatus.Expired : QuestStatus.Running;

    protected override List<QuestId> GetAllQuests()
    {
        // The list comes from a pool and is not released here; it passes to the caller.
        List<QuestId> ids = ListPool<QuestId>.Get();
        foreach (GuildQuestData quest in Quests) ids.Add(quest.id);
        return ids;
    }

    /// <summary>
    /// An id can outlive its quest, because claims and new states remove quests. A missing one is
    /// reported and gives Unknown.
    /// </summary>
    public override QuestStatus GetQuestStatus(QuestId questId)
    {
        IGuildQuestData? quest = GetQuestData(questId);
        _contract.Check(quest != null, "GetQuestStatus: Guild quest id not found, returning unknown status", StackDict.New("id", questId));
        return quest == null ? QuestStatus.Unknown : GetBasicQuestStatus(quest);
    }

    public override IGuildQuestModel GetQuestModel(QuestId questId) => new GuildQuestModel(questId, this);
    public List<IGuildQuestModel> GetQuestModels() => Quests.ConvertAll(quest => GetQuestModel(quest.id));
    /// <summary>
    /// A finished quest whose rewards are not known yet is left out, because ClaimQuest would
    /// refuse it.
    /// </summary>
    public int GetNumberOfFinishedQuests() => Quests.Count(quest => GetBasicQuestStatus(quest) == QuestStatus.FinishedButNotClaimed && quest.IsShared());
    public override string GetQuestIconId(QuestId questId) => GetQuestData(questId)?.GetIconId() ?? "";
    public int? GetParticipationPosition(QuestId questId) => GetQuestData(questId)?.GetParticipationPosition();
    public bool IsParticipationLocked(QuestId questId) => GetQuestData(questId)?.IsParticipationLocked() == true;

    /// <summary>
    /// The amount is already fixed, so both limits are the same: a reward of 50 is shown as 50 to
    /// 50. A missing quest gives an empty list.
    /// </summary>
    public override List<PossibleReward> GetQuestRewards(QuestId questId) =>
        GetQuestData(questId)?.GetParticipationRewards().ConvertAll(reward => new PossibleReward
        {
            Reward = reward, Source = LootSource.Base, MinAmount = reward.Amount, MaxAmount = reward.Amount,
        }) ?? [];

    /// <summary>
    /// Goes from the quest's name to its config, from there to the key of a template, and looks
    /// that up in the shared templates. Null when any of these steps finds nothing.
    /// </summary>
    public List<RewardTierConfigDto>? GetRewardTierTemplate(QuestId questId) =>
        GetQuestConfig(GetQuestName(questId))?.rewardTierTemplate is { } key ? _questsConfig?.rewardTierTemplate?.GetValueOrDefault(key) : null;

    /// <summary>
    /// The changes count as told from here on, so the caller has to send what it gets.
    /// </summary>
    public List<QuestChangeDto> ClaimQuestChanges()
    {
        List<QuestChangeDto> changes = ClaimQuestChanges(Quests.ConvertAll<IGuildQuestData>(quest => quest));
        // Links the new change behind the old last one and then makes it the last. The old one
        // must get its Next, since a running request may start its search there.
        foreach (QuestChangeDto change in changes) _lastTold = _lastTold.Next = new(change);
        return changes;
    }

    // Actions of the player

    public LootResult? ClaimQuest(QuestId questId)
    {
        if (_guildProgression.GetCurrentGuildState() is not { } guild || Find(guild, questId) is not { } quest || HasUnfinishedTasks(quest)) return null;
        // The order matters: an id enters the set only when the quest is shared, or a refused
        // claim would block later ones. Add returns false while an earlier claim of this quest is
        // unanswered.
        if (!quest.IsShared() || !_questsBeingClaimed.Add(questId)) return null;
        AddBreadcrumb("Claim guild quest {0}", questId);
        LootResult loot = _lootProgression.ProcessRewardsLocally(quest.GetParticipationRewards(), LootSource.Base, null, applyBonuses: true);
        guild.Quests.Remove(quest);
        _gameEventService.ClaimGuildQuest(questId, error =>
        {
            // Freed after a refusal too, so that a quest the server sends again can be claimed
            // again.
            _questsBeingClaimed.Remove(questId);
            // A state that the guild sent before it knew of the claim may have brought the quest back.
            if (error == null && _guildProgression.GetCurrentGuildState() is { } guildNow && Find(guildNow, questId) is { } returned) guildNow.Quests.Remove(returned);
        });
        _questEventHandler.QuestClaimed(QuestOwnerType.Guild, isBattlePass: false);
        SaveQuestProgression();
        return loot;
    }

    /// <summary>
    /// Without a guild the callback runs before this method returns, otherwise when the server has
    /// answered.
    /// </summary>
    public void FetchQuestParticipants(QuestId questId, Action<Error?, FetchQuestParticipantsResponseDto?> callback)
    {
        if (_guildProgression.GetCurrentGuildState() == null)
        {
            callback(new() { errorCode = "NOT_IN_GUILD", message = "Not in guild" }, null);
            return;
        }
        // The server's own reason for a refusal was logged before.
        _gameEventService.FetchQuestParticipants(questId, (response, error) =>
            callback(response == null ? new() { errorCode = "INVALID_RESPONSE", message = "Got null response from server" } : error, response));
    }

    // Quests and events from the server

    public IEnumerable<QuestChangeDto> GetChangesFromNowOn() => _lastTold.GetLater();

    /// <summary>
    /// Null and an empty list both leave the guild without quests, but null skips the comparison.
    /// </summary>
    public void ApplyGuildQuests(GuildState guildState, List<GuildQuestDto>? quests, IEnumerable<QuestChangeDto>? toldMeanwhile = null)
    {
        if (quests == null)
        {
            guildState.Quests.Clear();
            return;
        }
        // The server's state lacks what the player has done since it was asked, so that is added.
        foreach (QuestChangeDto change in toldMeanwhile ?? [])
        {
            // Stops at the target: 4 from the server and a change of 3 give 5 when the target is
            // 5. Changes to a quest or task that the server did not send are skipped.
            if (quests.Find(sent => sent.quest?.id == change.questId)?.quest?.tasks?.ElementAtOrDefault(change.taskIndex) is { } task) task.amount = Math.Min(task.amount + change.change, task.target);
        }
        // Has to come after the told changes were added, or they would look like lost progress,
        // and before AddQuest overwrites the held amounts. A discrepancy only warns; the server's
        // state is applied all the same.
        if (!CheckForGuildQuestDiscrepancy(quests, guildState.Quests))
        {
            OnSyncWarning?.Invoke("Server-Client quest discrepancy found. More info in the logs. Let someone know.");
        }
        HashSet<QuestId> sent = [.. quests.Select(quest => quest.quest).OfType<QuestDto>().Select(quest => quest.id)];
        foreach (GuildQuestDto quest in quests) AddQuest(guildState, quest);
        guildState.Quests.RemoveAll(quest => !sent.Contains(quest.id));
    }

    private void AddQuest(GuildState guildState, GuildQuestDto sent)
    {
        if (sent.quest == null) return;
        // A known quest keeps its object and its place in the list and is overwritten in place.
        GuildQuestData? quest = Find(guildState, sent.quest.id);
        if (quest == null) guildState.Quests.Add(quest = new());
        (quest.participationRewards, quest.participationPosition, quest.isParticipationLocked) =
            (sent.participationRewards, sent.participationPosition, sent.participationLocked);
        quest.SyncFromPlayerState(sent.quest, _contract);
    }

    /// <returns>Whether client and server agree. Other members may have done more than the client knows.</returns>
    private bool CheckForGuildQuestDiscrepancy(List<GuildQuestDto> server, List<GuildQuestData> client)
    {
        bool agree = true;
        foreach (QuestDto quest in server.Select(sent => sent.quest).OfType<QuestDto>())
        {
            // A quest that only the server has is new and no discrepancy.
            if (client.Find(held => held.id == quest.id) is not { } own) continue;
            // A missing list counts as 0 tasks. Once the counts are equal, the loop can use one
            // index for both lists and never reads a missing one.
            if ((quest.tasks?.Count ?? 0) != own.tasks.Count)
            {
                Warn($"Different number of tasks between client and server for quest {quest.id} ({quest.name})");
                continue;
            }
            for (int i = 0; i < own.tasks.Count; i++)
            {
                QuestTaskData task = quest.tasks![i], ownTask = own.tasks[i];
                if (task.type != ownTask.type)
                {
                    Warn($"Different task types for task index {i} in quest {quest.id} ({quest.name}). Server: {task.type}, Client: {ownTask.type}");
                }
                // The comparison leaves out what the server has not been told yet.
                int known = ownTask.amount - ownTask.backendUnclaimedAmount;
                // Only a server that is behind is reported. With 7 held, 2 of them untold, 5 are
                // known: 4 from the server warns, 5 or 6 does not.
                if (task.amount < known) Warn($"Different task progress for task index {i} in quest {quest.id} ({quest.name}). Server: {task.amount}, Client: {known}");
            }
        }
        return agree;

        void Warn(string message)
        {
            agree = false;
            _logger.Log(message, LogTopic.Quests, LogLevel.Warning);
        }
    }

    public void OnGuildQuestAddedGuildEvent(GuildState? guildState, GuildQuestAddedEventDto quest)
    {
        // A quest that is already held is left as it is, and its addition is not announced again.
        if (guildState == null || quest.quest?.quest is not { } added || Find(guildState, added.id) != null) return;
        AddQuest(guildState, quest.quest);
        OnGuildQuestAdded?.Invoke(added.id);
    }

    public void OnGuildQuestUpdatedGuildEvent(GuildState? guildState, GuildQuestUpdatedEventDto quest)
    {
        if (Find(guildState, quest.questId) is not { } updated || updated.tasks.ElementAtOrDefault(quest.taskIndex) is not { } task) return;
        // Adds the difference instead of setting the new amount, which would drop the player's
        // untold progress: with 12 held, 2 of them untold, an event from 10 to 13 adds 3. The
        // server knows this progress already, so it is not marked as untold.
        task.AddAmount(quest.newAmount - quest.oldAmount, updateBackendUnclaimedAmount: false);
        OnGuildQuestUpdated?.Invoke(quest.questId);
    }

    public void OnGuildQuestClaimedByGuildGuildEvent(GuildState? guildState, GuildQuestClaimedByGuildEventDto quest)
    {
        if (guildState == null || Find(guildState, quest.questId) is not { } claimed) return;
        _guildProgression.SetGuildXpAndLevelLocally(quest.currentGuildXp, quest.currentGuildLevel);
        claimed.participationPosition = quest.participationPosition;
        if (quest.claimedAt is { } time) claimed.SetClaimedAt(time);
        // The next state tells until when the quest can be collected.
        claimed.validUntil = null;
        // Without rewards in the event the earlier ones stay, whereas the position above is
        // replaced even by null.
        if (quest.participationRewards != null) claimed.participationRewards = quest.participationRewards;
        // The held amounts may lag behind the other members' progress, and ClaimQuest refuses a
        // quest with unfinished tasks.
        foreach (QuestTaskData task in claimed.tasks) task.MarkCompleted();
        // Raised before the removal below, so that listeners still find the quest in the guild's
        // state.
        OnGuildQuestClaimedByGuild?.Invoke(quest.questId);
        // The player gets nothing from this quest, so it is removed.
        if (claimed.isParticipationLocked) guildState.Quests.Remove(claimed);
    }
}
