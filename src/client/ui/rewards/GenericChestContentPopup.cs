/*
 * Shows what a chest may contain, with its name, tier and picture, and leads to the drop chances.
 * The popup holds a ChestContentWidget, which other popups can share, and passes itself as the
 * owner of the reward tiles. Show clears the old tiles, fills the widget and then plays the
 * opening animation. ChestLook picks the colour for the turning model from the chest's type.
 */
using Engine;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created at the first access and kept from then on.
    /// </summary>
    public IMenu<GenericChestContentPopup> genericChestContentPopup => field ??= Create<GenericChestContentPopup>();
}

/// <summary>The possible contents of a chest, before it is opened or bought.</summary>
public sealed class GenericChestContentPopup : PanelPopup
{
    private ChestContentWidget _content = null!;
    /// <summary>
    /// Kept from the last Show for the info button; null before that, when the button does nothing.
    /// </summary>
    private IChestTiers? _chestTiers;

    /// <param name="tierIndex">The tier of the chest, counted from 0.</param>
    public void Show(string chestNameLocalizationTerm, string? chestType, List<PossibleReward> rewards, IChestTiers chestTiers, int? tierIndex = null)
    {
        _chestTiers = chestTiers;
        // Must come before the content is shown, as the override below also hides the grid of
        // rewards.
        ReturnAllTrackedInstancesToPool();
        // A given tier wins, even 0; only null falls back to the current tier of the chest.
        _content.Show(chestNameLocalizationTerm, chestType, tierIndex ?? chestTiers.TierIndex, rewards);
        AnimateShow();
    }

    protected override void ReturnAllTrackedInstancesToPool()
    {
        _content.Hide();
        base.ReturnAllTrackedInstancesToPool();
    }

    /// <summary>Shows the chances.</summary>
    public void HandleOnInfoButtonTapped()
    {
        if (_chestTiers != null) ViewCommandExecutor.ShowDropChancesPopup(_chestTiers);
    }

    protected override void Build()
    {
        _content = ChestContentWidget.Create(Body, this);
        At(Act("", "button.icon", Body, HandleOnInfoButtonTapped, "info"), Align.UpperLeft, 24, -24, 88, 88).NameAtRest(KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_TrackLabel_DropChances);
    }
}

/// <summary>The name of a chest with its picture and possible contents, which popups for chests share.</summary>
public sealed class ChestContentWidget : Behaviour
{
    public enum ChestVisualisationMode { Image = 0, ShopModel = 1 }

    private const float ChestSize = 280;

    private TextLabel _name = null!, _tier = null!;
    private Image _chest = null!;
    /// <summary>
    /// Stays null until a popup first asks for the shop model.
    /// </summary>
    private TurningThings? _model;
    private RewardGrid _rewards = null!;

    /// <param name="owner">The popup, which returns the tiles to the pool when it closes.</param>
    public static ChestContentWidget Create(EngineObject parent, IWidgetOwner owner)
    {
        // The order of creation is the order from top to bottom: name, tier, picture, rewards.
        var column = Stack(parent, 12);
        column.ChildAlignment = Align.UpperCenter;
        var it = column.SceneObject.Add<ChestContentWidget>();
        it._name = Text("", "title.center", column);
        it._tier = Text("", "body.center", column).In("muted+30");
        var place = Row(column);
        place.ChildAlignment = Align.MiddleCenter;
        it._chest = Thing("chest", "legendary", place, Align.MiddleCenter, 0, 0, ChestSize).Flow();
        it._rewards = RewardGrid.Create(column, owner);
        return it;
    }

    /// <param name="chestTier">The tier of the chest, counted from 0.</param>
    public void Show(string chestNameLocalizationKey, string? chestType, int chestTier, List<PossibleReward> rewards, ChestVisualisationMode chestVisualisationMode = ChestVisualisationMode.Image)
    {
        ShowTexts(chestNameLocalizationKey, chestTier);
        var isModel = chestVisualisationMode == ChestVisualisationMode.ShopModel;
        _chest.SceneObject.SetActive(!isModel);
        // Made once, in the row of the picture, and then only switched on and off. Picture and
        // model are never active together, and a widget that shows only pictures never builds a
        // model.
        if (isModel) _model ??= TurningThings.Create(_chest.Transform.Parent!, ChestSize);
        _model?.SceneObject.SetActive(isModel);
        if (isModel) _model!.Show("chest", ChestLook.ColorOf(chestType));
        else _chest.ShowChestImage(chestType);
        _rewards.Show([.. rewards.Sum()]);
    }

    /// <summary>
    /// Clears only the rewards; texts and chest stay until the next Show overwrites them.
    /// </summary>
    public void Hide() => _rewards.Hide();

    /// <summary>
    /// Can also be called alone, to change name and tier while the rewards stay. The tier is passed
    /// on as counted from 0.
    /// </summary>
    public void ShowTexts(string chestNameLocalizationKey, int chestTier)
    {
        _name.Say(chestNameLocalizationKey);
        _tier.Say(KalnLocalization.Ui.ChestScreen_ChestTier, chestTier);
    }
}

/// <summary>
/// The first match from the top wins and case does not matter: a type with both "silver" and "hero"
/// gets the colour for silver. Null and types without a known word, such as "chestStar", end as
/// "legendary".
/// </summary>
internal static class ChestLook
{
    /// <summary>The colour of a chest, by the metal in its type.</summary>
    public static string ColorOf(string? chestType) => chestType?.ToLowerInvariant() switch
    {
        { } type when type.Contains("bronze") || type.Contains("free") => "goldLow-20",
        { } type when type.Contains("silver") => "text-20",
        { } type when type.Contains("diamond") || type.Contains("daily") => "rare",
        { } type when type.Contains("hero") => "epic",
        _ => "legendary",
    };
}
