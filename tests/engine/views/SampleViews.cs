/*
 * Gives view tests something to work on: behaviours whose marked fields name the widgets they
 * need, and one view that fills a popup. Marked fields of reference types start as null, and
 * nothing here but MissingOrePopupView.Build assigns them, so whatever reads the marks must fill
 * them before a handler or a test uses them. The handlers leave only a trace, a count or a line in
 * Heard, from which a caller can read which of them ran, in what order and with what argument.
 */
using Engine.Views;

namespace Engine.Tests.Views;

// A small game's worth of widgets and screens, as others write them.
#pragma warning disable CS0649

public enum Ore { Iron, Gold, Gems }

public sealed class OreWidget : Behaviour
{
    [FromView] internal Image Icon = null!;
    [FromView] internal TextLabel Amount = null!;
}

public sealed class CostButton : Behaviour
{
    [FromView] internal Localize Title = null!;
    [FromView] internal Image ButtonImage = null!;
    [FromView] internal Sprite GreenSprite = null!, RedSprite = null!;
    [FromView] internal Transform FlyoutSource = null!;
}

public sealed class HeroCard : Behaviour
{
    [FromView] internal Image Background = null!, Portrait = null!;
    [FromView] internal TextLabel NameText = null!, LevelText = null!;
    [FromView] internal SceneObject Lock = null!;
    [FromView] internal List<SceneObject> Stars = null!;
}

public sealed class AchievementRow : Behaviour
{
    [FromView] internal Localize Title = null!, Description = null!;
    [FromView] internal OreWidget RewardWidgetTemplate = null!;
    [FromView] internal Transform RewardWidgetContainer = null!;
    [FromView] internal RectTransform VisibleArea = null!;
    [FromView] internal Slider ProgressBar = null!;
    [FromView] internal Button ClaimButton = null!;
    [FromView] internal SceneObject CompletedCheckmark = null!;
    [FromView] internal List<SceneObject> OpenObjects = null!, LockedObjects = null!;
    [FromView] internal TextLabel OpenHighScore = null!, LockedTitle = null!;
    /// <summary>
    /// The one field of this class that may stay null, by its type as well as by its mark, so check
    /// it before use.
    /// </summary>
    [FromView(Optional = true)] internal SceneObject? Extra;
    [FromView] internal float Height = 12;
    internal int Claims;

    [OnTap] public void HandleOnClaimButtonTapped() => Claims++;
}

public class Popup : Behaviour
{
    /// <summary>
    /// One list for the whole chain of classes: handlers of derived popups add to it too, so the
    /// entries stand in the order of the calls.
    /// </summary>
    internal readonly List<string> Heard = [];
    [FromView] internal ClipPlayer Animation = null!;

    /// <summary>
    /// Shares the Animation player with HandleHidden; only the number in the mark tells the two
    /// apart.
    /// </summary>
    [OnSignal("Animation", 0.2f)] public void HandleShown() => Heard.Add("shown");
    [OnSignal("Animation", 0)] public void HandleHidden() => Heard.Add("hidden");
    [OnTap("CloseButton")] public void HandleOnCloseTapped() => Heard.Add("close");
}

public sealed class OreOffer
{
    [FromView] internal Ore Ore;
    [FromView] internal SceneObject Container = null!;
    [FromView(Count = 1)] internal List<Image> Pictures = null!;
}

public sealed class MissingOrePopup : Popup
{
    [FromView] internal Localize Description = null!, ButtonText = null!;
    [FromView] internal CostButton Button = null!;
    [FromView(Count = 1)] internal List<OreOffer> Offers = null!;

    [OnTap("Button")] public void HandleOnOkTapped() => Heard.Add("ok");
}

public sealed class MissingOrePopupView : View<MissingOrePopup>
{
    protected override void Build(MissingOrePopup it, Frame f)
    {
        // Replaces the list with two records. The shift by one skips Iron: place 0 becomes Gold
        // and place 1 becomes Gems. A third record would get the value 3, for which Ore has no
        // name.
        it.Offers = f.Records<OreOffer>(2, (offer, i) =>
        {
            offer.Ore = (Ore)(i + 1);
            offer.Pictures[0].Style("icon.large").Under(offer.Container);
        });
        it.Description.Style("body.center");
    }
}

public sealed class SettingsPopup : Popup
{
    [FromView] internal TextLabel Title = null!, VersionInfo = null!;
    [FromView] internal Toggle MusicToggle = null!;
    [FromView] internal Slider VolumeSlider = null!;
    [FromView] internal Dropdown LanguageDropdown = null!;
    [FromView] internal InputField NameInput = null!;
    [FromView] internal Button DeleteButton = null!, OkButton = null!;

    [OnChange("MusicToggle")] public void HandleOnMusic(bool on) => Heard.Add($"music {on}");
    /// <summary>
    /// Formatted in the current culture, so 0.5 can be heard as "volume 0.5" or "volume 0,5".
    /// </summary>
    [OnChange("VolumeSlider")] public void HandleOnVolume(float value) => Heard.Add($"volume {value}");
    /// <summary>
    /// One handler for two buttons, told apart by the number in each mark: Tab2 is heard as "tab
    /// 1".
    /// </summary>
    [OnTap("Tab1", 0), OnTap("Tab2", 1)] public void HandleOnTabTapped(int tab) => Heard.Add($"tab {tab}");
    [OnTap(Cheat = true)] public void HandleOnCheatButtonTapped() => Heard.Add("cheat");
}

public sealed class HeroesPage : Behaviour
{
    [FromView] internal Canvas Canvas = null!;
    [FromView] internal TextLabel StarCounterText = null!;
    [FromView] internal AchievementRow RowTemplate = null!;
    [FromView] internal HeroCard CardPrefab = null!, SmallCardPrefab = null!;
    [FromView] internal RectTransform RowsContainer = null!;
    [FromView] internal ScrollRect RowsScrollRect = null!;
    [FromView(Per = typeof(Ore))] internal List<Button> OreButtons = null!;
    internal readonly List<string> Heard = [];

    [OnTap("OreButtons")] public void HandleOnOre(int place, SceneObject tapped) => Heard.Add($"{place} {tapped.Name}");
}

public sealed class Nested : Behaviour
{
    /// <summary>
    /// Refers to its own type, so code that follows field types from here must not descend without
    /// end.
    /// </summary>
    [FromView] internal Nested ChildTemplate = null!;
    [FromView] internal Transform ChildContainer = null!;
    [FromView] internal TimelinePlayer StartTimeline = null!;
    internal int Starts;

    [OnSignal("StartTimeline", 0.1f)] public void HandleOnStarted() => Starts++;
}
