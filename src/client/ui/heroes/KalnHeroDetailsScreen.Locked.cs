/*
 * Fills the page for a hero the player doesn't have yet and offers the ways to get it. BuildLocked
 * creates the parts once, and ShowAsLocked decides which of them are visible, depending on whether
 * the hero is only announced, ready to be recruited or still to be collected. SayWhereFrom writes
 * the origin of the hero and also reports whether it joins without shards, which steers the
 * progress bar and the heading above the places. Recruiting and tapping the shards both hand over
 * RefreshDetails, so that the page follows the new state.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

// Locked heroes, and how to unlock them
public sealed partial class KalnHeroDetailsScreen
{
    private const int PlacesOfShards = 3;

    private SceneObject _locked = null!;
    private HeroShardsProgressBar _discoveredHeroShardsProgressBar = null!;
    private TextLabel _lockedUnitDescription = null!;
    private Localize _whereFromText = null!;
    private Button _recruit = null!;
    private WhereToFindScreen _shardPlaces = null!;
    private TextLabel _shardPlacesHead = null!;

    /// <summary>Writes where a hero comes from.</summary>
    public static void SetUndiscoveredLoca(Localize localize, IHeroReleaseEventProgression heroReleaseEventProgression, ILegendaryEventProgression legendaryEventProgression, IUnitModel unit)
    {
        // The text for an event also names the faction, or an empty one if the hero has none.
        // Other heroes get the text for their own location, with a general one as the fallback;
        // the hero's name is set as a parameter beforehand.
        if (ComesWithEvent(heroReleaseEventProgression, legendaryEventProgression, unit))
            KalnLocalization.HeroReleaseScreenLoca.HeroDetailsScreen_UnlockText(localize, unit.Id, unit.GetProperties().FactionId ?? "");
        else
            localize.SetParameter("UNIT", KalnLocalization.Units.UnitShortNameTerm(unit.Id))
                .SetTermWithFallback(KalnLocalization.Units.LaurelLocationTerm(unit.Id), "UI/HeroDetailsScreen_LaurelLocation");
    }

    /// <summary>Whether a running event brings the hero. Events that are over or locked for the player don't count.</summary>
    private static bool ComesWithEvent(IHeroReleaseEventProgression heroReleaseEventProgression, ILegendaryEventProgression legendaryEventProgression, IUnitModel unit) =>
        heroReleaseEventProgression.GetActiveLiveEventComponent(out var release) && release.unlockableHero.heroId == unit.Id
        || legendaryEventProgression.GetActiveLiveEventComponent(out var legendary) && legendary.unlockableHero.heroId == unit.Id;

    /// <summary>Whether shards of the hero can be found before it is unlocked.</summary>
    private static bool HasShardsToCollect(UserProgression player, IUnitModel unit)
    {
        // A portal whose unmet requirement is this very hero being unlocked doesn't count, since
        // it gives no shards until the hero has joined. A portal without unmet requirements
        // counts, as does any other kind of place. With no places at all the answer is no.
        List<WhereToFindData> places = [];
        player.whereToFindUtil.AddAllLocationsWhereYouCanFindAReward(places, unit.Id, ResourceCategory.Shards, unit);
        return places.Exists(place => place.Source() switch
        {
            WhereToFind_SummoningPortalLocation portal => portal.UnmetDropRequirements?.heroUnlocked != unit.Id,
            WhereToFind_SummoningPortalEventLocation portal => portal.UnmetDropRequirements?.heroUnlocked != unit.Id,
            _ => true,
        });
    }

    /// <summary>Writes how a hero is unlocked, also for heroes that need no shards because they join after a battle or by themselves.</summary>
    /// <returns>Whether the hero joins without shards.</returns>
    internal static bool SayWhereFrom(Localize localize, UserProgression player, IUnitModel unit)
    {
        // Only the first battle that rewards the hero is named. If there is none, the hero joins
        // by itself when neither a running event nor collectable shards lead to it; otherwise the
        // text tells where to look and the result is false.
        if (player.whereToFindUtil.GetLocationsForRewardId(unit.Id, null) is not [var battle, ..])
        {
            var comesByItself = !ComesWithEvent(player.HeroReleaseEventProgression, player.LegendaryEventProgression, unit) && !HasShardsToCollect(player, unit);
            if (comesByItself) localize.Show("UI/HeroDetailsScreen_JoinsOneDay", ("UNIT", KalnLocalization.Units.UnitShortNameTerm(unit.Id)));
            else SetUndiscoveredLoca(localize, player.HeroReleaseEventProgression, player.LegendaryEventProgression, unit);
            return comesByItself;
        }
        // The index starts at 0, so the battle with index 0 is shown as number 1.
        localize.Show(
            "UI/HeroDetailsScreen_JoinsAfterBattle", ("UNIT", KalnLocalization.Units.UnitShortNameTerm(unit.Id)), ("INDEX", battle.LocationIndex + 1),
            ("CAMPAIGN", KalnLocalization.Ui.CampaignTitleTerm(battle.CampaignId, battle.CampaignType)));
        return true;
    }

    private void ShowAsLocked()
    {
        var isAnnounced = _currentUnit.GetLockedType() == UnitLockedType.ComingSoon;
        var isPending = _currentUnit.IsPendingUnlock();
        _lockedUnitDescription.SceneObject.SetActive(!isAnnounced);
        _lockedUnitDescription.Say(KalnLocalization.Units.UnitDescriptionTerm(_currentUnit.Id));
        // Writes the text as well as giving the answer. It and the progress bar have to be filled
        // before the visibility of the text is decided below, because that compares the words of
        // both.
        var comesWithoutShards = SayWhereFrom(_whereFromText, _player, _currentUnit);
        _discoveredHeroShardsProgressBar.Show(_currentUnit);
        // The bar is hidden only if the hero joins without shards, can't be recruited yet and none
        // of its shards are owned; for an announced hero, the required amount must be 0 as well. A
        // hero won in a battle thus has no bar at 0 shards, but gets one at 5.
        _discoveredHeroShardsProgressBar.SceneObject.SetActive(isPending || !comesWithoutShards || _player.resourceProgression.GetResourceAmount(ResourceCategory.Shards, _currentUnit.Id) > 0
            || isAnnounced && GetWayTo(_currentUnit, _player).GetRequiredShardAmount(true) > 0);
        // The text is hidden when the progress bar shows the same one.
        _whereFromText.SceneObject.SetActive(!isAnnounced && Terms.Has(_whereFromText.Term) && _whereFromText.Label.Text != _discoveredHeroShardsProgressBar.Words);
        // The button and the places exclude each other: a hero ready to be recruited needs no more
        // shards. An announced hero that isn't ready has neither.
        _recruit.SceneObject.SetActive(isPending);
        _shardPlaces.SceneObject.SetActive(!isPending && !isAnnounced);
        // For heroes that join without shards, shards only bring further stars.
        _shardPlacesHead.Say(comesWithoutShards ? "UI/HeroDetailsScreen_ShardsForMoreStars" : "UI/HeroDetailsScreen_HereAreShards");
        // Same condition as for showing the places, so that they are searched only when they are
        // visible.
        if (!isPending && !isAnnounced) _shardPlaces.ShowForResource(new(_currentUnit), ResourceCategory.Shards, _currentUnit.Id, null, PlacesOfShards);
    }

    /// <summary>The page is filled again afterwards, as the player may have found shards.</summary>
    private void HandleOnLockedShardTapped() => _discoveredHeroShardsProgressBar.HandleOnHeroShardClicked(RefreshDetails);

    private void HandleOnRecruitTapped() => ViewCommandExecutor.ShowUnlockUnitScreen(new([new ShowUnlockUnitScreenCommand.UnitInfo { Unit = _currentUnit }]), RefreshDetails);

    private void BuildLocked()
    {
        var area = Stack(Body, 22);
        _locked = area.SceneObject;
        _discoveredHeroShardsProgressBar = HeroShardsProgressBar.Create(area, _player, ViewCommandExecutor, HandleOnLockedShardTapped);
        _lockedUnitDescription = Text("", "body", area);
        // The Localize sits on the label's own object, so that SayWhereFrom can write through it
        // and ShowAsLocked can read its term and its label.
        _whereFromText = Text("", "body", area).In("gold+30").SceneObject.Add<Localize>();
        _traitsOfLocked = new(this, Stack(area, 0));
        var places = Section("UI/HeroDetailsScreen_HereAreShards", area);
        // The heading is the first label inside the section, and it is found even while inactive.
        // It is kept because ShowAsLocked replaces the text given here, depending on how the hero
        // joins.
        _shardPlacesHead = places.GetInChildren<TextLabel>(inactive: true)[0];
        _shardPlaces = WhereToFindScreen.Create(this, Menus, places);
        _recruit = Act("UI/HeroDetailsScreen_Recruit", "button.primary", area, HandleOnRecruitTapped, "person").Size(0, 128).Breathe(0.012f);
    }
}
