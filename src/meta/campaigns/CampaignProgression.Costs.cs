/*
 * Decides whether a campaign battle or raid can be paid for, when the campaign opens, and how star
 * chests are claimed. The checks combine the stamina, raid tickets and limited attempts (tokens)
 * that a battle asks for. A locked campaign has no level at all, so opening it means telling the
 * game event service, adding level 0 and saving. A chest claim first reads the state of its part,
 * then raises the claimed count and draws the loot inside one call to the services.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

// What battles cost, and how the campaign and its chests open
public sealed partial class CampaignProgression
{
    private const int TicketsPerRaid = 1;

    // Costs

    public bool HasStaminaToPlayCampaignBattle(int locationIndex) => _staminaProgression.CanSpend(_config.battles[locationIndex].staminaCost);
    /// <summary>
    /// A null progression means that the battle has no token limit, and null != false holds, so
    /// such a battle passes.
    /// </summary>
    public bool HasTokensToPlayCampaignBattle(int locationIndex) => GetTokenProgression(locationIndex)?.CanSpendDefaultAmount() != false;
    public bool HasTicketsToRaidBattle(int locationIndex) => _resourceProgression.HasResourceAmount(ResourceType.raidTicket, TicketsPerRaid);
    public int GetTicketsCostToRaidLocation() => TicketsPerRaid;
    public bool IsRaidEnabledForLocation(int locationIndex) => _featureUnlocker.HasUnlockedRaids() && GetStarsOfLocation(locationIndex) == MAX_STARS;
    public bool CanRaidLocation(int locationIndex) =>
        HasTicketsToRaidBattle(locationIndex) && HasStaminaToPlayCampaignBattle(locationIndex) && HasTokensToPlayCampaignBattle(locationIndex);

    public ICampaignTokenProgression? GetTokenProgression(int locationIndex)
    {
        if (!_featureUnlocker.HasUnlockedCampaignBattleTokens() || !_data.HasLevel(locationIndex)) return null;
        CampaignLevelProgressionData level = _data.GetLevel(locationIndex);
        // Tokens are tested before UpdateConfig, because the level's UpdateConfig uses them
        // without a null check.
        if (level.GetTokenProgressionData() is not { } tokens) return null;
        level.UpdateConfig(_config.battles[locationIndex]);
        return new CampaignTokenProgression(tokens, _userProgressionSave);
    }

    public void CheatResetTokens(int locationIndex)
    {
        GetTokenProgression(locationIndex)?.Cheat_RefillTokens();
        _gameEventService.Cheat_ResetCampaignLevelTokens(CampaignType, CampaignId, locationIndex);
    }

    // The campaign opens

    public bool RecentlyUnlocked { get; private set; }
    public void SeenUnlock() => RecentlyUnlocked = false;

    public void Reset() => RecentlyUnlocked = false;
    public CampaignUnlockConditions? UnlockConditionsConfig => _config.unlockConditions;
    public OfferConfigId? GetUnlockOffer() => _config.unlockOffer;
    public bool HasPendingUnlock() => IsLocked() && FulfilsUnlockConditions();
    /// <summary>
    /// Returns false when nothing was opened. Once level 0 exists IsLocked is false, so a second
    /// call sends no second event.
    /// </summary>
    public bool UnlockCampaign() => HasPendingUnlock() && Unlock(isCheat: false);
    public bool CHEAT_UnlockCampaign() => IsLocked() && Unlock(isCheat: true);

    /// <summary>Whether the player has earned the campaign. One without any condition is opened only by the server.</summary>
    public bool FulfilsUnlockConditions()
    {
        if (UnlockConditionsConfig is not { } conditions || conditions is { completedCampaigns.Count: 0, requiredUnits: null }) return false;
        if (!_checks.FulfilsCampaignUnlockConditions(conditions.completedCampaigns)) return false;
        if (conditions.requiredUnits is not { } required) return true;
        if (!required.unlockedUnitIds.TrueForAll(_unitProgression.HasUnitUnlocked)) return false;
        // A minimum below 1 or an empty faction list means that no count is asked for.
        if (required.minUnitsFromAllowedFactions < 1 || required.allowedFactions.Count == 0) return true;
        using DisposableList<IUnitModel> units = _unitProgression.GetAllUnits();
        // Units of all allowed factions are counted together: with a minimum of 3, two of one
        // faction and one of another are enough.
        return units.Count(unit => required.allowedFactions.Contains(unit.GetProperties().FactionId ?? "")) >= required.minUnitsFromAllowedFactions;
    }

    private bool Unlock(bool isCheat)
    {
        _gameEventService.UnlockCampaign(CampaignType, CampaignId, isCheat);
        AddLevelAndMarkAsUnreached();
        _userProgressionSave.Save(UserProgressionSaveType.All);
        return true;
    }

    private void AddLevelAndMarkAsUnreached()
    {
        int next = _data.GetNextLocationIndex();
        // The next index equals the number of opened levels: with 40 locations and 40 levels it is
        // 40, and nothing is added.
        if (next >= GetNumberOfLocations()) return;
        _data.AddLevelAndMarkAsUnreached(usesTokens: _config.battles[next].maxAttempts != null);
        if (_data.GetLevel(next).GetTokenProgressionData() is { } tokens) tokens.SetAmount(tokens.MaxAmount);
    }

    // Chests for the stars of each part

    public bool AreAllStarChestsClaimedForPart(int partIndex) => partIndex >= _config.starChests.Count || GetCampaignStarChestStateForPart(partIndex).IsFinished;

    /// <summary>Chests are claimed in the order of the list, even when the player has the stars for a later one.</summary>
    public LootResult? ClaimStarChestForPart(int partIndex)
    {
        CampaignStarChestStateForPart state = GetCampaignStarChestStateForPart(partIndex);
        if (!state.IsPendingClaim)
        {
            _logger.Log($"[CampaignStarChest] Invalid trying to claim star chest for part: {partIndex}", LogTopic.Campaign, LogLevel.Warning);
            return null;
        }
        // AmountClaimed is also the index of the next chest, and a pending claim implies that the
        // list has one there. With chests at 5, 10 and 15 stars, 1 claimed and 12 stars won, this
        // takes the chest at index 1.
        ChestId chest = new(state.StarsForPartConfig[state.AmountClaimed].chestId);
        return _services.Claim(
            random =>
            {
                _data.ClaimStarsForPart(partIndex);
                return _productProgression.GetChestLootResult(random, chest, LootSource.Chest);
            },
            (_, seed) => _gameEventService.ClaimCampaignStarsChest(partIndex, seed, CampaignType, CampaignId, _questEvents.ClaimQuestChanges()));
    }
}
