/*
 * Turns moments of the game into calls of PlaySfx, PlayStinger, PlayMusic, StopPlaying and
 * StopSoundEvent, with the sound events taken from soundSetup. Some moments reuse the sound of
 * another by calling its method, so a change to one is heard in both. The only state kept here is
 * the count of filling meters, for which OnMeterFilling and StopMeter have to be called in pairs.
 * The summoning methods change the music in steps: OnSummonWaterSequence ends it,
 * OnSummonFirstBlockDescend starts a loop, OnSummonEndScreen replaces that loop, and
 * OnSummonHideSequence returns to the main theme.
 */
using Engine;
using KalnBattle;

namespace KalnClient;

// The events of the game, with their sounds
public sealed partial class SoundPlayer
{
    private const int OverkillFadeMs = 900;

    /// <summary>
    /// The number of meters that were started and not yet stopped. The shared loop is ended when it
    /// falls to 0.
    /// </summary>
    private int _metersFilling;

    // Battles
    public void OnCrit() => PlaySfx(soundSetup.critSFX);
    public void OnBlock() => PlaySfx(soundSetup.blockSFX);
    public void OnUnitDeploy() => PlaySfx(soundSetup.unitDeploy);
    public void OnUnitRemoved() => PlaySfx(soundSetup.unitRemove);
    public void OnUnitKilled() => PlaySfx(soundSetup.unitKilled);
    public void OnUnitSelected() => PlaySfx(soundSetup.unitSelected);
    public void OnUnitDeselected() => PlaySfx(soundSetup.unitDeselected);

    /// <summary>Called when a unit has lost health, armour or a part of its shield.</summary>
    public void OnUnitHit() => PlaySfx(soundSetup.unitHit);

    /// <summary>Sounds that the unit's object is still playing end with the unit.</summary>
    public void OnOverkill(SceneObject? unit, SoundEvent? overkillSound)
    {
        PlaySfx(overkillSound);
        // The overkill sound doesn't depend on the unit. If its object is gone or has no
        // NamedEffects, there is nothing to end.
        if (unit != null) unit.Get<NamedEffects>()?.SetAutoStop(OverkillFadeMs);
    }

    public void OnGuildBossTurnCounter() => PlaySfx(soundSetup.guildBossTurnCounter);
    public void OnGuildBossBombExplode() => PlaySfx(soundSetup.guildBossBombExplode);
    public void OnTreasureBeachNewWave() => PlaySfx(soundSetup.treasureBeachNewWave);
    public void OnTreasureBeachLootFlying() => PlaySfx(soundSetup.treasureBeachLootFlying);
    public void OnTreasureBeachLootBagAnimation() => PlaySfx(soundSetup.treasureBeachLootBagAnimation);
    public void OnBattleEndBombardmentAlert() => PlayStinger(soundSetup.battleEndBombardmentAlert);

    // Does nothing, because other sounds already announce the wave.
    public void OnOnslaughtNewWave() { }
    public void OnOnslaughtClearedWave() { }
    public void OnOnslaughtSpawnEnemyInCastle() { }
    public void OnOnslaughtDraftMenuOpen() { }
    public void OnGameModeScreenOpen() { }

    // Ends of battles
    public void OnVictoryStar() => PlaySfx(soundSetup.victoryStar);
    public void OnBattleEndReward() => PlaySfx(soundSetup.battleEndReward);
    public void OnRaid() => PlayStinger(soundSetup.raidJingle);
    public void OnRaidShort() => PlayStinger(soundSetup.raidShortJingle);
    /// <summary>
    /// Plays only the music. Unlike for a defeat, the jingle comes from a separate call,
    /// PlayWinJingle, which needs the number of stars.
    /// </summary>
    public void PlayWinMusic() => PlayMusic(soundSetup.winScreenMusic2);

    /// <summary>There is a jingle for each number of stars from 1 to 3, and none for other numbers.</summary>
    public void PlayWinJingle(int stars) => PlayStinger(stars switch { 1 => soundSetup.winJingle1Star, 2 => soundSetup.winJingle2Stars, 3 => soundSetup.winJingle3Stars, _ => null });

    /// <summary>Plays the jingle together with the music for a defeat.</summary>
    public void PlayLoseJingle()
    {
        PlayStinger(soundSetup.loseJingle);
        PlayMusic(soundSetup.loseScreenMusic2);
    }

    // Menus
    public void PlayMainTheme() => PlayMusic(soundSetup.mapMusic22);

    /// <summary>
    /// With playSound false the call has no effect, so a popup can be opened silently.
    /// </summary>
    public void OnPopupOpen(bool playSound)
    {
        if (playSound) PlaySfx(soundSetup.popupOpen);
    }

    public void OnPopupClose(bool playSound)
    {
        if (playSound) PlaySfx(soundSetup.popupClose);
    }

    public void OnPopupNarrativeOpen() => PlaySfx(soundSetup.popupNarrative);
    public void OnPopupSlide() => PlaySfx(soundSetup.popupSlide);
    public void OnNotification() => PlaySfx(soundSetup.notificationSoundEvent);
    public void OnTutorialPopup() => PlaySfx(soundSetup.tutorialPopupSFX);

    /// <param name="starIndex">The number of the star from 0 to 2.</param>
    public void OnCampaignScreenVictoryStar(int starIndex) =>
        PlaySfx(starIndex switch { 0 => soundSetup.campaignVictoryStar1, 1 => soundSetup.campaignVictoryStar2, 2 => soundSetup.campaignVictoryStar3, _ => null });
    public void OnCampaignUnlocked() => PlayStinger(soundSetup.campaignUnlockedStinger);
    public void PlayQuillmarkJingle() => PlayStinger(soundSetup.quillmarkJingle);

    // Meters
    public void OnMeterFilledUp() => PlaySfx(soundSetup.meterFilledUp);
    public void OnMeterFinishedFilling() => PlaySfx(soundSetup.meterFinished);

    /// <summary>Has to be called once for each meter that was started.</summary>
    public void StopMeter()
    {
        // Held at 0 when there is a call too many. At -1, two new meters would count as 1, and the
        // loop would end with the first of them.
        _metersFilling = Math.Max(0, _metersFilling - 1);
        if (_metersFilling == 0) StopSoundEvent(soundSetup.meterFillLoop);
    }

    /// <summary>Starts the sound of a filling meter. All meters share a single sound, which ends with the last one.</summary>
    public void OnMeterFilling()
    {
        // Counted before the check, because a meter that joins a running loop has to be stopped
        // too.
        _metersFilling++;
        // The loop is looked up by its wwiseEvent, so this sound event must have one. The check
        // keeps a second meter from starting a second copy.
        if (!_wwiseSoundManager.IsEventPlaying(soundSetup.meterFillLoop.wwiseEvent!)) PlaySfx(soundSetup.meterFillLoop);
    }
    /// <summary>
    /// Gives the name of the asset, which need not be the name of its event in the banks.
    /// </summary>
    public string MeterFillLoopName() => soundSetup.meterFillLoop.Name;

    // Chests and rewards
    public void OnChestDrop() => PlaySfx(soundSetup.chestDrop);
    public void OnChestOpen() => PlaySfx(soundSetup.chestOpen);
    public void OnChestTap() => PlaySfx(soundSetup.chestTap);
    public void OnChestClose() => PlaySfx(soundSetup.chestClose);
    public void OnGoldReward() => PlaySfx(soundSetup.goldReward);
    public void OnGemReward() => PlaySfx(soundSetup.gemReward);
    public void OnLaurelReward() => PlaySfx(soundSetup.laurelReward);
    public void OnGeneralReward() => OnItemRarity(0);
    /// <summary>
    /// The rarity is the index in the list. An index below 0 or past the end gives null instead of
    /// an exception; with 5 entries these are -1 and 5, for example.
    /// </summary>
    public void OnItemRarity(int rarity) => PlaySfx(soundSetup.upgradeOrItemRarity.ElementAtOrDefault(rarity));
    public void OnUpgradeRarity(int rarity) => OnItemRarity(rarity);
    public void OnQuestXPCollect() => PlaySfx(soundSetup.questXpCollect);
    public void OnAddTopBarReward() => OnQuestXPCollect();
    public void OnQuestClaim() => PlaySfx(soundSetup.questClaim);

    // Purchases
    public void OnPurchaseGold() => PlaySfx(soundSetup.purchaseGold);
    public void OnPurchaseDiamonds() => PlaySfx(soundSetup.purchaseDiamonds);
    public void OnPurchaseLaurel() => PlaySfx(soundSetup.purchaseLaurel);
    public void OnPurchaseUpgrade() => PlaySfx(soundSetup.purchaseUpgrade);
    public void OnPurchaseItem() => PlaySfx(soundSetup.purchaseItem);
    public void OnPurchaseSummoningPortal() => PlaySfx(soundSetup.purchaseSummoningPortal);
    public void OnDailyDealRefresh() => PlaySfx(soundSetup.dailyDealRefresh);
    public void OnDailyDealClaim() => PlaySfx(soundSetup.dailyDealClaim);

    // Heroes and items
    public void OnHeroUnlock() => PlayStinger(soundSetup.heroUnlockJingle);
    public void OnHeroPromote() => PlayStinger(soundSetup.heroPromoteJingle);
    public void OnHeroAscend() => PlayStinger(soundSetup.heroAscendJingle);
    public void OnHeroRankUp() => PlayStinger(soundSetup.heroRankUpJingle);
    public void OnHeroLevelUp() => PlayStinger(soundSetup.heroLevelUpJingle);
    public void OnPowerLevelUp() => PlayStinger(soundSetup.powerLevelUpJingle);
    public void OnXPBookApply() => PlaySfx(soundSetup.xpBookApply);
    public void OnXPBookApplyLevelUp() => PlaySfx(soundSetup.xpBookApplyLevelup);
    public void OnAbilityUpgrade() => PlaySfx(soundSetup.abilityUpgrade);
    public void OnUpgradeApplied() => PlaySfx(soundSetup.upgradeApplied);
    public void OnItemEquipped() => PlaySfx(soundSetup.itemEquipped);
    public void OnUnitItemEquip() => PlaySfx(soundSetup.unitItemEquip);
    public void OnUnitItemUpgrade() => PlaySfx(soundSetup.unitItemUpgrade);
    public void OnUnitItemAscend() => PlaySfx(soundSetup.unitItemAscend);
    public void OnUnitItemAscendFlash() => PlaySfx(soundSetup.unitItemAscendFlash);
    public void OnUnitItemDusting() => PlaySfx(soundSetup.unitItemDusting);

    // Seasons and guild wars
    public void OnSeasonEnd() => PlayStinger(soundSetup.seasonEndJingle);
    public void OnShortSeasonEnd() => PlayStinger(soundSetup.seasonEndShortJingle);
    public void OnSeasonEndImpact() => PlaySfx(soundSetup.seasonEndImpact);
    public void OnSeasonEndImpactAdvance() => PlaySfx(soundSetup.seasonEndImpactAdvance);
    public void OnSeasonEndImpactDrop() => PlaySfx(soundSetup.seasonEndImpactDrop);
    public void OnSeasonEndImpactChest() => PlaySfx(soundSetup.seasonEndImpactChest);
    /// <summary>
    /// The end of a won war has the full jingle of a season's end, while the end of a guild war
    /// season has the short one.
    /// </summary>
    public void OnGuWaEndOfWarWinJingle() => OnSeasonEnd();
    public void OnGuWaEndOfSeasonJingle() => OnShortSeasonEnd();
    /// <summary>
    /// Uses the jingle of a lost battle, but leaves the music as it is, unlike PlayLoseJingle.
    /// </summary>
    public void PlayGuWaEndOfWarLoseJingle() => PlayStinger(soundSetup.loseJingle);
    public void OnGuildWarsTargetZoneSet() => PlayStinger(soundSetup.guildWarsTargetZoneSet);
    public void OnGuildWarsTargetZoneSetError() => PlayStinger(soundSetup.guildWarsTargetZoneSetError);

    // The summoning portal and its rewards
    public void OnSummonWaterSequence()
    {
        // Ends the music without starting another; the next music of the sequence comes with
        // OnSummonFirstBlockDescend.
        StopPlaying(SoundCategory.Music);
        PlayStinger(soundSetup.summonWaterspoutSequence);
    }

    public void OnSummonWaterSequence10Addon() => PlaySfx(soundSetup.summonWaterspoutSeuqnece10Addon);
    /// <summary>
    /// The sounds have to be listed in the order of the values of Rarity, because ByRarity uses the
    /// value as the index.
    /// </summary>
    public void OnSummonSpark(Rarity rarity) =>
        PlaySfx(ByRarity(rarity, soundSetup.summonSparkCommon, soundSetup.summonSparkUncommon, soundSetup.summonSparkRare, soundSetup.summonSparkEpic, soundSetup.summonSparkLegendary));
    public void OnSummonBlockShow(Rarity rarity) =>
        PlaySfx(ByRarity(rarity, soundSetup.summonBlockCommon, soundSetup.summonBlockUncommon, soundSetup.summonBlockRare, soundSetup.summonBlockEpic, soundSetup.summonBlockLegendary));
    /// <summary>
    /// There are just two effects: Epic and Legendary get the high one and any other value the low
    /// one, so unlike ByRarity it has no fallback to null.
    /// </summary>
    public void OnSummonRewardRarityEffect(Rarity rarity) => PlaySfx(rarity is Rarity.Epic or Rarity.Legendary ? soundSetup.summonRarityEffectHigh : soundSetup.summonRarityEffectLow);

    public void OnSummonFirstBlockDescend()
    {
        PlaySfx(soundSetup.summonBlockFirstDescend);
        PlayMusic(soundSetup.summonMusicLoop2);
    }

    /// <summary>
    /// A block type without a case gives null instead of an exception, so a new type needs a case
    /// here to be heard.
    /// </summary>
    public void OnSummonBlockOpen(SummonBlockType blockType) => PlaySfx(blockType switch
    {
        SummonBlockType.Unit => soundSetup.summonBlockUnitOpen, SummonBlockType.Resource => soundSetup.summonBlockResourceOpen, SummonBlockType.Item => soundSetup.summonBlockItemOpen, _ => null,
    });

    public void OnSummonPlateTurn() => PlaySfx(soundSetup.summonPlateTurn);
    public void OnSummonEndScreenItem() => PlaySfx(soundSetup.summonEndScreenItem);
    public void OnSummonEndScreenLaurelFlip() => PlaySfx(soundSetup.summonEndScreenLaurelFlip);

    public void OnSummonEndScreen()
    {
        // The loop of the sequence is stopped before the jingle is started, and the loop of the
        // end screen follows in the same call.
        StopPlaying(SoundCategory.Music);
        PlayStinger(soundSetup.summonMusicEndScreenJingle);
        PlayMusic(soundSetup.summonMusicEndScreenLoop2);
    }

    public void OnSummonHideSequence()
    {
        StopPlaying(SoundCategory.Music);
        // The music from before the sequence isn't remembered; the main theme is started in its
        // place.
        PlayMainTheme();
    }

    /// <summary>
    /// With 5 sounds, the values 0 to 4 each give the sound at that place, and 5 or a negative
    /// value gives null.
    /// </summary>
    private static SoundEvent? ByRarity(Rarity rarity, params ReadOnlySpan<SoundEvent?> sounds) => (int)rarity is >= 0 and var at && at < sounds.Length ? sounds[at] : null;
}
