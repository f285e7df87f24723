using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The elements at which a step can point, or for which it can wait.</summary>
public enum TutorialType
{
    EndTurnButton, AbilitySelectionButton, AbilityInfoButton, BppInfoButton, TabsShopButton, TabsCollectionButton, TabsHomeButton, TabsBattleButton, TabsGuildsButton,
    HdsActiveAbilityButton, HdsPassiveAbilityButton, HdsUpgradeButton, PrimaryCostButton, CollectionHeroPotraitButton, GameModesCampaignButton, CampaignLevelButton, PowerLevelButton,
    ClosePowerLevelUpButton, QuestButton, ClaimQuestButton, SummonSingleButton, SummonSingleConfirmButton, SummonMultipleButton, SummonMultipleConfirmButton,
    SummonCloseSummaryButton, BppStartBattleButton, BppRaidBattleButton, UpgradeAbilityButton, ApplyUpgradeButton, UnitInfoBarTraitButton, AbilityInfoBarHandle, DeployStartButton,
    DeployClearButton, HdsEvolvePromoteButton, XpBookPlusButton, BppBackButton, BppCenterOfEnemiesGrid, BppCenterOfRewards, ElderShopButton, InventoryButton,
    SummoningPortalProgressBar, WaveHudButton, BattlePassButton, StarterBoosterWidget, SeasonalEventMissionsTab, CampaignViewPort, QuestOnTopOfTheList,

    SummoningPortalButton, HomeBattleButton, BppDifficulty,
    GuildWarZoneButton, GuildWarPlaceButton, GuildWarLineUpButton, GuildWarTargetButton,

    /// <summary>All teams on a wall, of which the player chooses one.</summary>
    GuildWarLineUps,

    // These elements are on the board, so that no fixed place would fit every window.
    OwnUnit, EnemyUnit, MovementTile,

    // These are on the board too, but are only found at the right moment: see BoardMoments.
    UnitToChoose, OtherUnitToChoose, IdleEndTurnButton, Strike, UnitWithAbility, AbilityToChoose, AbilityStrike,

    // These have a mark, whose id is the name of its effect.
    MarkedUnit, MarkedTile,
}

/// <summary>Marks an element that tutorials refer to.</summary>
public class TutorialElement : Behaviour
{
    private const float HeightOfUnit = 1.5f;

    public TutorialType TypeId;

    /// <summary>The id of the element among several of its type, such as the entries of a list.</summary>
    public string? DynamicId;

    /// <summary>Whether the type follows from the control's name, which may have changed since.</summary>
    internal bool IsFromName;

    internal static bool IsTile(TutorialType type) => type is TutorialType.MovementTile or TutorialType.MarkedTile;

    public bool IsOnVisibleCanvas() => SceneObject.GetInParents<Canvas>(true) is not { Enabled: false };

    /// <summary>Returns the element's place in pixels from the lower left corner.</summary>
    public Rect OnScreen()
    {
        if (Transform is RectTransform rect) return rect.OnScreen();
        if (Globals.Get()?.baseCamera?.Camera is not { } camera) return default;
        Vector3 feet = camera.WorldToScreen(Transform.Position), head = camera.WorldToScreen(Transform.Position + new Vector3(0, HeightOfUnit, 0));
        var height = MathF.Max(1, head.Y - feet.Y) * (IsTile(TypeId) ? 0.35f : 1);
        return new(feet.X - height / 2, feet.Y, height, height);
    }
}

/// <summary>Marks a control that can be tapped.</summary>
public sealed class TutorialElementButton : TutorialElement;

public readonly record struct TutorialElementIdentifier(TutorialType Type, string? DynamicId);

/// <summary>Finds the elements that a step names. Most controls are found by their own names, so they need no mark.</summary>
public static class TutorialElements
{
    private static readonly Dictionary<string, TutorialType> _names = new()
    {
        ["EndTurnButton"] = TutorialType.EndTurnButton, ["StartBattle"] = TutorialType.DeployStartButton, ["StartBattleWithMachine"] = TutorialType.DeployStartButton,
        ["UI/Tabs_Shop"] = TutorialType.TabsShopButton, ["UI/Tabs_Heroes"] = TutorialType.TabsCollectionButton, ["UI/Tabs_Home"] = TutorialType.TabsHomeButton,
        ["UI/Tabs_Battle"] = TutorialType.TabsBattleButton, ["UI/Tabs_Guild"] = TutorialType.TabsGuildsButton,
        ["UI/Home_Battle"] = TutorialType.HomeBattleButton, ["UI/Portal_Title"] = TutorialType.SummoningPortalButton, ["UI/Portal_One"] = TutorialType.SummonSingleButton,
        ["UI/Portal_Ten"] = TutorialType.SummonMultipleButton,
        ["UI/BattlePreviewPopup_Battle"] = TutorialType.BppStartBattleButton, ["UI/ApplyUnitUpgradePopup_Apply"] = TutorialType.ApplyUpgradeButton,
        [GuildWarsWarView.ZoneButtonName] = TutorialType.GuildWarZoneButton, ["UI/GuildWars_WarZone_Claim"] = TutorialType.GuildWarPlaceButton, ["UI/GuildWars_Target_Edit"] = TutorialType.GuildWarTargetButton,
        [GuildWarsWarZoneSlotWidget.ButtonName] = TutorialType.GuildWarLineUpButton,
        ["UI/Home_Quests"] = TutorialType.QuestButton, ["UI/Home_BattlePass"] = TutorialType.BattlePassButton, ["UI/Home_Inventory"] = TutorialType.InventoryButton,
        ["UI/GameModes_Map"] = TutorialType.GameModesCampaignButton, ["UI/SeasonalEvent_Tabs_Missions"] = TutorialType.SeasonalEventMissionsTab,
        ["UI/BattlePreviewPopup_Raid"] = TutorialType.BppRaidBattleButton,
        ["UI/HeroDetailsScreen_Promote"] = TutorialType.HdsEvolvePromoteButton, ["UI/HeroDetailsScreen_PromoteHeroButton"] = TutorialType.HdsEvolvePromoteButton,
    };

    /// <summary>The beginnings of names with an id behind them.</summary>
    private static readonly (string Start, TutorialType Type)[] _beginnings =
    [
        (HeroWidget.GAMEOBJECT_NAME_FOR_TUTORIAL, TutorialType.CollectionHeroPotraitButton), (UnitUpgradeWidget.GAMEOBJECT_NAME_FOR_TUTORIAL, TutorialType.HdsUpgradeButton),
    ];

    /// <summary>Marks an element that has no name of its own.</summary>
    /// <param name="dynamicId">The id among several elements of the type.</param>
    public static T TaughtAs<T>(this T it, TutorialType type, string? dynamicId = null) where T : Component
    {
        var element = it.Get<TutorialElement>() ?? (it.Get<Selectable>() != null ? it.SceneObject.Add<TutorialElementButton>() : it.SceneObject.Add<TutorialElement>());
        (element.TypeId, element.DynamicId, element.IsFromName, element.Enabled) = (type, dynamicId, false, true);
        return it;
    }

    /// <summary>Returns the mark of an object; null if tutorials do not know the object.</summary>
    public static TutorialElement? Of(SceneObject it)
    {
        var known = it.Get<TutorialElement>();
        if (Identify(it.Name) is not { } name) return known;
        // The mark is updated, as lists reuse their widgets for other entries.
        var element = known ?? it.Add<TutorialElementButton>();
        (element.TypeId, element.DynamicId, element.IsFromName) = (name.Type, name.DynamicId, true);
        return element;
    }

    /// <summary>Returns the first element that can be touched now; null without one. An empty id stands for all of the type. Upgrades and heroes that can be improved come first.</summary>
    public static TutorialElement? Find(TutorialType type, string? dynamicId)
    {
        if (type >= TutorialType.OwnUnit) return IsBoardCovered() ? null : BoardMoments.Find(type, dynamicId);
        if (KalnCampaignScreen.IsCelebrating) return null;
        var found = FindAll(type, dynamicId).Where(IsReachable).ToList();
        return found.Find(it => it.GetInChildren<ImprovementWidget>().Any(mark => mark.ActiveAndEnabled)) ?? found.FirstOrDefault();
    }

    /// <summary>Whether the open page has the element, even if a popup covers it.</summary>
    public static bool IsThere(TutorialType type, string? dynamicId) =>
        type >= TutorialType.OwnUnit || FindAll(type, dynamicId).Any(static it => it.ActiveAndEnabled && it.IsOnVisibleCanvas() && (!LeadsAway(it.TypeId) || IsAtRest));

    private static IEnumerable<TutorialElement> FindAll(TutorialType type, string? dynamicId)
    {
        foreach (var control in SceneObject.FindAll<Selectable>())
            if (Identify(control.SceneObject.Name) is { } name && name.Type == type) Of(control.SceneObject);
        return SceneObject.FindAll<TutorialElement>().Where(it => Is(it, type, dynamicId));
    }

    /// <summary>Whether the element is covered by nothing but the tutorial itself.</summary>
    public static bool IsReachable(TutorialElement it)
    {
        if (!it.ActiveAndEnabled || !it.IsOnVisibleCanvas() || LeadsAway(it.TypeId) && !IsAtRest) return false;
        if (it.Transform is not RectTransform) return !IsBoardCovered();
        var at = it.OnScreen().Center;
        if (at.X < 0 || at.Y < 0 || at.X > Display.Size.X || at.Y > Display.Size.Y) return false;
        var top = EventRouter.RaycastAll(at).Find(hit => hit.SceneObject.GetInParents<KalnTutorialHud>() == null);
        // A group can have a gap in its middle, where only its background is hit.
        return top != null && (top.SceneObject.GetInParents<TutorialElement>() == it || it is not TutorialElementButton && StandsOn(it.Transform, top.Transform));

        static bool StandsOn(Transform? part, Transform ground)
        {
            while (part != null && part != ground) part = part.Parent;
            return part != null;
        }
    }

    /// <summary>Whether the element is a tab. Tabs are there on each page, but the player should not be led away from a page that was chosen.</summary>
    private static bool LeadsAway(TutorialType type) =>
        type is TutorialType.TabsShopButton or TutorialType.TabsCollectionButton or TutorialType.TabsHomeButton or TutorialType.TabsBattleButton or TutorialType.TabsGuildsButton;

    /// <summary>Whether the player is on the first page or on the map, where battles end.</summary>
    private static bool IsAtRest => Globals.Get()?.menuSystems?.navigation.GetCurrentScreen() is null or ScreenType.Home or ScreenType.BattleCampaign;

    internal static bool Is(TutorialElement it, TutorialType type, string? dynamicId) => it.TypeId == type && (string.IsNullOrEmpty(dynamicId) || it.DynamicId == dynamicId)
        && (!it.IsFromName || Identify(it.SceneObject.Name)?.Type == type);

    private static TutorialElementIdentifier? Identify(string name)
    {
        if (_names.TryGetValue(name, out var type)) return new(type, null);
        foreach (var (start, kind) in _beginnings)
            if (name.StartsWith(start, StringComparison.Ordinal)) return new(kind, name[start.Length..]);
        return null;
    }

    /// <summary>Whether a popup or the end of the battle covers the board.</summary>
    private static bool IsBoardCovered() => EventRouter.RaycastAll(Display.Size / 2).Exists(hit => hit.SceneObject.GetInParents<KalnTutorialHud>() == null);
}
