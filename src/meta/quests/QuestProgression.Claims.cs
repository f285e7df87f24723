/*
 * Carries out the claiming, replacing and adding of the player's quests. A claim computes its loot
 * locally, marks the quest, sends the request, adds the successors from the configuration, then
 * plans the replacement and removes the quest if nothing keeps it. A replacement marks the quest
 * and the time first and takes both back if the server answers with an error. Both kinds of answer
 * end in OnClaimedOrReplacedQuests, which stores the received quests and finds the new ones by
 * their predecessor id. Local state is changed before a request goes out, so an answer that comes
 * at once meets the finished state.
 */
using KalnCore;

namespace KalnMeta;

public sealed partial class QuestProgression
{
    // Claiming

    public LootResult? ClaimQuest(QuestId questId)
    {
        AddBreadcrumb("Claim quest: {0}", questId);
        // Null means that nothing was claimed. An unknown id and a quest with open tasks end here
        // without a report.
        if (GetQuestData(questId) is not { } quest || HasUnfinishedTasks(quest)) return null;
        // Some quests stay for a while after they were claimed, and a second tap must not pay again.
        if (quest.GetClaimedAt() != null || quest.IsBeingReplaced() || quest.IsLocked()) return null;
        // The loot is drawn from the generator that Claim hands to the first callback. The seed
        // given to the second one goes to the server with the request.
        LootResult? loot = _services.Claim(random => CalculateLootForQuest(quest, random), (_, seed) => ClaimQuestInternal(quest, seed));
        // This must come before the removal: it looks the quest up by its id, and for a missing
        // quest it would report a failed check and schedule nothing.
        ScheduleQuestReplacement(questId);
        RemoveQuestIfReplaced(quest);
        // The bonuses were already given with the rewards. Here they are only added for the page.
        return loot == null ? null : _lootProgression.AddResourceBonusAmount(loot, LootSource.Quest);
    }

    private LootResult? CalculateLootForQuest(IQuestData quest, IRandomGenerator random)
    {
        // A laundry list pays out its chest instead of its rewards, and without a chest id it
        // gives no loot.
        if (IsLaundryList(quest))
        {
            return quest.GetChestId() is { } chest ? _productProgression.GetChestLootResult(random, chest, LootSource.Chest) : null;
        }
        List<Loot> loots = [];
        for (int i = 0; i < quest.GetRewardCount(); i++) loots.Add(new(LootSource.Quest, quest.GetReward(i)));
        return _lootProgression.ProcessRewardsLocally(random, loots, null, null, LootSource.Quest, quest.GetLiveEventId());
    }

    private void ClaimQuestInternal(IQuestData quest, int seed)
    {
        QuestId questId = quest.GetId();
        _questProgressionData.AddQuestXp(quest.GetXpReward());
        // The server's answer does not contain the quests that are added here, so it is ignored for them.
        bool ignoreResponse = quest.IsReplacedImmediatelyOnClaim() || IsLaundryList(quest);
        // True only if a battle pass is active now and lists this very quest.
        bool isBattlePass = _battlePassProgression.TryGetModelOfCurrentlyActiveEvent(out IBattlePassModel? battlePass) && battlePass.GetQuests().Contains(questId);
        _questEventHandler.QuestClaimed(QuestOwnerType.Player, isBattlePass);
        // Read after the claim event was raised, and sent along with the claim.
        List<QuestChangeDto> changes = _questEvents.ClaimQuestChanges();
        // This happens before the request, as the answer can come at once.
        quest.SetClaimedAt(_timeSource.GetServerTime());
        _gameEventService.ClaimQuest(
            questId, seed, isCheat: false, changes,
            Await<ClaimQuestResponseDto>((response, error) => OnClaimedOrReplacedQuests(questId, "CLAIM_QUEST", false, ignoreResponse, response?.quests, error)));
        // Comes after the claim request, so the server hears of the claim before it hears of the
        // quests that follow from it.
        AddSuccessorQuests(quest);
        SaveQuestProgression();
        LogDebug($"Sending CLAIM_QUEST for {questId}");
    }

    /// <summary>Removes a quest, unless it has to stay until the next one comes.</summary>
    private void RemoveQuestIfReplaced(IQuestData quest)
    {
        QuestId questId = quest.GetId();
        if (IsLaundryList(quest)) return;
        // A quest that is no longer in the configuration is treated as one followed by the default
        // quest.
        string followedBy = GetQuestConfig(quest.GetQuestName()) is { } config ? config.followedBy ?? "" : FollowedByDefaultQuest;
        // The quest stays only if three things hold together: no replacement is there yet, it has
        // no end date, and the default quest follows. If one of them fails, it is removed at once.
        if (!HasReplacementsForQuest(questId) && quest.GetValidUntil() == null && followedBy == FollowedByDefaultQuest) return;
        _questProgressionData.RemoveQuest(questId);
        // The id may belong to a live event instead of the regular quests, so those sources are
        // cleared too.
        foreach (QuestsEventModuleData source in GetLiveEventQuestSources()) source.RemoveQuest(questId);
    }

    private void OnClaimedOrReplacedQuests(
        QuestId questId, string callName, bool showErrorIfNoReplacementReceived, bool ignoreResponseQuestState, QuestProgressionPlayerStateDto? quests,
        Error? error)
    {
        // An error or a missing quest state ends the handling here, so callers may pass a failed
        // answer on without checking it first.
        if (!CheckIfResponseIsValid(callName, quests, error) || ignoreResponseQuestState) return;
        if (!StoreQuestsFromResponse(quests, $"{callName} response")) return;
        // The player has asked for these quests, so they do not count as new.
        List<IQuestData> replacements = GetValidQuests(_questProgressionData).FindAll(quest => quest.GetPredecessor() == questId);
        foreach (IQuestData quest in replacements) quest.SetAsSeenByGreenDot();
        if (showErrorIfNoReplacementReceived)
        {
            // Only a replacement call demands a new quest. After a claim, the next one may come at
            // a later spawn time.
            _contract.Require(
                replacements.Count > 0, "Did not get a replacement for the quest in the response for claim or replace call",
                StackDict.New("id", questId, "callName", callName));
        }
        SaveQuestProgression();
    }

    /// <summary>
    /// Check returns true when its condition fails, hence the negation. With an error the check is
    /// skipped, so a failed call is not also reported as an answer without quests.
    /// </summary>
    private bool CheckIfResponseIsValid(string callName, QuestProgressionPlayerStateDto? quests, Error? error) =>
        error == null && !_contract.Check(quests != null, "Got response from call with no quests inside", StackDict.New("callName", callName));

    // Replacing

    public QuestReplaceability CanReplaceQuest(QuestId questId)
    {
        // These reasons lie in the quest itself, so the answer is Never. The daily limit and a
        // pending request are tested last and give NotNow, which can change later.
        if (GetQuestData(questId) is not { } quest || quest.IsNonReplaceable() || IsLaundryList(quest)
            || GetQuestStatus(questId) is QuestStatus.FinishedButNotClaimed or QuestStatus.Expired)
        {
            return QuestReplaceability.Never;
        }
        return CanReplaceAQuest() ? QuestReplaceability.Possible : QuestReplaceability.NotNow;
    }

    /// <summary>
    /// Marks the quest as being replaced and asks the server for another one. The callback
    /// onRefused runs only when the server answers with an error, not when the method returns early
    /// because the quest can't be replaced.
    /// </summary>
    public void ReplaceQuest(QuestId questId, Action? onRefused = null)
    {
        AddBreadcrumb("Replace quest: {0}", questId);
        QuestReplaceability replaceability = CanReplaceQuest(questId);
        if (_contract.Require(
            replaceability == QuestReplaceability.Possible, "Attempted to replace a quest, which has a quest replaceability that shouldn't allow that",
            StackDict.New("questId", questId, "replaceability", replaceability)))
        {
            return;
        }
        // CanReplaceQuest rules out just two statuses by name, so others, such as Claimed, are
        // stopped here.
        if (GetQuestData(questId) is not { } quest || GetBasicQuestStatus(quest) != QuestStatus.Running) return;
        // Kept for TakeBack, which needs the earlier time if the server refuses.
        var replacedBefore = _questProgressionData.GetLastReplacedAt();
        Timestamp<Milliseconds, Server> now = _timeSource.GetServerTime();
        // The mark and the time are set and saved before the request. Together they make
        // CanReplaceAQuest refuse a second replacement while the answer is pending.
        quest.SetBeingReplaced(true);
        _questsBeingReplaced.Add(questId);
        _questProgressionData.SetLastReplacedAt(now);
        SaveQuestProgression();
        LogDebug($"Sending REPLACE_QUEST for {questId}");
        _gameEventService.ReplaceQuest(questId, Await<ReplaceQuestResponseDto>((response, error) =>
        {
            _questsBeingReplaced.Remove(questId);
            if (error != null) TakeBack();
            // With an error this call returns at its first check, so nothing is stored over what
            // TakeBack has restored.
            OnClaimedOrReplacedQuests(questId, "REPLACE_QUEST", true, false, response?.quests, error);
            // Runs last, so a callback that asks CanReplaceQuest again sees the restored state.
            if (error != null) onRefused?.Invoke();
        }));

        // Without this, the quest would stay blocked, and no other one could be replaced today.
        void TakeBack()
        {
            // Looked up again by id, as the quest may have gone while the request was under way.
            GetQuestData(questId)?.SetBeingReplaced(false);
            // The old time is put back only if the stored one is still from this attempt. A later
            // value is left alone.
            if (_questProgressionData.GetLastReplacedAt() == now) _questProgressionData.SetLastReplacedAt(replacedBefore);
            SaveQuestProgression();
        }
    }

    public bool HasReplacementsForQuest(QuestId questId)
    {
        // This only writes to the log. An id that was missing at the last fetch still gets a
        // normal answer below.
        if (!_questIdsBeforeLastFetch.Contains(questId))
        {
            LogDebug($"UI is checking for replacement for {questId}, but it was not present when we fetched last at {_timestampOfLastFetch}");
            LogDebug($"Quest ids back then were: {string.Join(", ", _questIdsBeforeLastFetch)}");
        }
        List<IQuestData> quests = GetAllQuestsData();
        bool hasReplacement = quests.Exists(quest => quest.GetPredecessor() == questId && !IsQuestExpired(quest));
        // The list goes back to the pool, so the result is worked out before and the list must not
        // be used afterwards.
        ListPool<IQuestData>.Release(quests);
        return hasReplacement;
    }

    // Adding

    private void AddSuccessorQuests(IQuestData quest)
    {
        foreach (string successor in GetQuestConfig(quest.GetQuestName())?.successorQuests ?? [])
        {
            // A successor inherits the live event and the end date of the claimed quest. It starts
            // unlocked and is reported to the server.
            AddQuest(new(successor), quest.GetId(), GetQuestLiveEvent(quest.GetId()), quest.GetValidUntil(), questLocked: false, addLocalOnly: false);
        }
    }

    public void AddQuest(
        QuestName questName, QuestId? predecessorId, LiveEventId? liveEventId, Timestamp<Milliseconds, Server>? questValidUntil, bool questLocked,
        bool addLocalOnly)
    {
        if (GetQuestConfig(questName) is not { } config)
        {
            Warn($"No such quest found in config: {questName.GetStringValue()}");
            return;
        }
        // The test goes by name, not by id, because the new quest gets its id only further down.
        if (HasQuestWithName(questName))
        {
            Warn($"Trying to add duplicate quest with name: {questName.GetStringValue()}");
            return;
        }
        // With a live event the quest goes into that event's source, otherwise to the player's
        // regular quests. An unknown event gives null, and nothing is added.
        IQuestSource? source = liveEventId is { } liveEvent ? GetLiveEventQuestSource(liveEvent) : _questProgressionData;
        if (source == null)
        {
            Warn($"Can't add quest {questName.GetStringValue()}, predecessor live event {liveEventId} not found");
            return;
        }
        QuestData quest = CreateQuestFromConfig(config);
        // A duration in the configuration wins, and the date passed in only fills a gap. With a
        // duration of 3600 the quest ends in an hour, whatever the predecessor's end was.
        quest.validUntil ??= questValidUntil;
        (quest.locked, quest.predecessorId) = (questLocked, predecessorId);
        source.AddQuest(quest);
        // The locally created id is sent along, so that both sides know the quest by the same one.
        if (!addLocalOnly) _gameEventService.AddQuest(questName, quest.id, predecessorId, liveEventId, quest.validUntil);
        InvokeQuestAddedListeners(quest.id);

        void Warn(string message) => _logger.Log(message, LogTopic.Quests, LogLevel.Warning);
    }

    private void InvokeQuestAddedListeners(QuestId questId)
    {
        // The quest must already be in its source here, since the model for the listeners is
        // looked up by id.
        OnQuestAdded?.Invoke(questId);
        InvokeQuestProgressListeners(GetQuestModel(questId));
    }

    private QuestData CreateQuestFromConfig(QuestConfigDto config)
    {
        QuestData quest = QuestData.Create(config);
        // Quests built from the configuration can't be exchanged by the player: CanReplaceQuest
        // answers Never for them.
        quest.nonReplaceable = true;
        // The duration is in seconds and counts from the server's present time, not the device's.
        if (config.duration is { } seconds) quest.validUntil = _timeSource.GetServerTimeUtcAsDateTime().AddSeconds(seconds).ToMillisecondTimestamp<Server>();
        foreach (QuestTaskData task in quest.tasks) InitializeQuestTaskAmount(task);
        return quest;
    }
}
