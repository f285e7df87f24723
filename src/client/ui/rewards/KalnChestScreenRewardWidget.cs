/*
 * Draws one reward as a card that can turn from a plain back to its front. Build creates the parts
 * once from the widget's size, and both Show overloads go through Fill, which takes title, picture
 * and texts from the reward's kind and prepares the back. The chest screen calls Show first, then
 * reads Rarity to colour its rays and plays the tween of TurnOver. As cards are pooled, Fill sets
 * or hides what an earlier reward may have left behind.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A large card of a reward, with its name and its use.</summary>
public sealed class KalnChestScreenRewardWidget : PoolableWidget
{
    private const float PictureShare = 0.8f, PictureTop = 36;

    private Image _card = null!, _light = null!, _picture = null!, _back = null!, _kind = null!;
    private TextLabel _name = null!, _text = null!, _amount = null!;
    private RectProgressBar _progress = null!;

    public Rarity Rarity { get; private set; }

    /// <param name="rarity">The rarity; null for that of the reward. A block at the portal may have shown another one.</param>
    public void Show(LootReward reward, Rarity? rarity = null) => Fill(reward.Reward!, rarity);
    public void Show(PossibleReward reward) => Fill(reward.Reward!);

    /// <summary>Turns the card from its back, which only shows the kind of reward, to its front.</summary>
    public Tween TurnOver(float seconds) => Tween.To(this, () => 0f, share =>
    {
        _back.SceneObject.SetActive(share < 0.5f);
        // The width follows the cosine: 1 at the start, about 0.71 at a quarter, almost nothing
        // halfway and 1 again at the end. The sides swap halfway, when the card is narrowest, so
        // the change is hardly seen. The floor of 0.02 keeps the scale from reaching zero.
        Vector3 width = new(MathF.Max(0.02f, MathF.Abs(MathF.Cos(share * MathF.PI))), 1, 1);
        (_card.Transform.LocalScale, _back.Transform.LocalScale) = (width, width);
    }, 1f, seconds, Ease.Linear);

    private void ShowBack(Reward reward, string color)
    {
        // Only upgrades, items and experience books give away their rarity on the back; the rest
        // stay neutral until the card turns.
        var (sign, hasRarity) = reward.Type switch
        {
            RewardType.Resource => (reward.ResourceCategory == ResourceCategory.Laurel ? "medal" : "bag", false), RewardType.Upgrade => ("up", true), RewardType.Item => ("armor", true),
            RewardType.XpBook => ("star", true), _ => ("gift", false),
        };
        _back.Style(hasRarity ? $"tile.{color}" : "tile");
        (_kind.Sprite, _kind.Color) = (Theme.Icon(sign), Theme.Color(hasRarity ? $"{color}+30" : "muted"));
        // The back stays hidden until TurnOver runs, so a card that is never turned shows its
        // front.
        _back.SceneObject.SetActive(false);
    }

    private void Fill(Reward reward, Rarity? rarity = null)
    {
        var kind = RewardKinds.Of(reward);
        var look = kind.Look(reward, Player);
        // A rarity from the caller wins over that of the look, and Common fills in when both are
        // missing. Its lower-case name becomes part of the style and colour names, as in
        // tile.epic.
        Rarity = rarity ?? look.Rarity ?? Rarity.Common;
        var color = $"{Rarity}".ToLowerInvariant();
        _card.Style($"tile.{color}");
        ShowBack(reward, color);
        (_light.Color, _picture.Sprite, _picture.Color) = (Theme.Color($"{color}/65"), look.Picture, look.Color ?? Color.White);
        WidgetPool?.ReturnAllTrackedInstances(this);
        var room = RectTransform.SizeDelta.X * PictureShare;
        // The picture starts as a square, 352 wide on a card of 440. Its height is read again
        // below: one of 300 would move down by a further 26.
        _picture.RectTransform.SizeDelta = new(room);
        RewardWidget.ShowAvatar(reward, _picture, this);
        // Smaller pictures are centred.
        _picture.RectTransform.AnchoredPosition = new(0, -PictureTop - (room - _picture.RectTransform.SizeDelta.Y) / 2);
        var isOfAlliance = reward.IsAbilityToken() || reward.IsHeroAscensionOrb();
        kind.Title(reward, Player).On(_name);
        var isFull = Player != null && ResourceRewards.IsFull(reward, Player);
        var tellsRarity = reward.Type is RewardType.Upgrade or RewardType.Item or RewardType.XpBook;
        if (tellsRarity) kind.Text(reward, Player).On(_text);
        else if (reward.Type == RewardType.Hero) _text.Say(KalnLocalization.Ui.ColouredRarityNameTerm(Rarity));
        else if (kind.IsSingle) _text.Say("");
        else if (isFull) _text.Say("UI/MoW_Resource_Flyout_MaxCapacity");
        else if (isOfAlliance) _text.Say("UI/Reward_ForAlliance", ("AMOUNT", Numbers.Write(reward.Amount)), ("ALLIANCE", KalnLocalization.Units.GrandAllianceNameTerm(reward.Id!)));
        else _text.Say(KalnLocalization.Ui.ForcedRewardAmount, reward.Amount);
        _text.Color = Theme.Color($"{color}+30");
        // The corner carries the amount when the line of text is taken by a rarity text or the
        // notice of a full store. Three upgrades give ×3, a single one gives nothing.
        _amount.Text = (tellsRarity || isFull) && reward.Amount > 1 ? $"×{Numbers.Write(reward.Amount)}" : "";
        ShowProgress(reward);
        if (Rarity >= Rarity.Epic) UiEffectsSheen.Over(_card, Motion.Slow);
    }

    protected override void Build()
    {
        var (width, height) = (RectTransform.SizeDelta.X, RectTransform.SizeDelta.Y);
        _card = Shape.New<Image>("Card", "tile", this).Stretch();
        _light = Light("white", _card, Align.MiddleCenter, 0, 50, width - 10, width - 10);
        _picture = Picture(null, _card, Align.UpperCenter, 0, -PictureTop, width * PictureShare, width * PictureShare);
        Shade("down", "ink/75", _card, 6, 6, 6, height * 0.58f);
        _name = Text("", "title.center", _card, Align.LowerCenter, 0, 96, width - 30, 70, Align.MiddleCenter).Rim();
        _text = Text("", "body.center", _card, Align.LowerCenter, 0, 50, width - 30, 44, Align.MiddleCenter);
        _amount = Text("", "title", _card, Align.UpperRight, -22, -14, 160, 70, Align.MiddleRight).Rim();
        _progress = RectProgressBar.Create(_card, Align.LowerCenter, 0, 14, width - 60, 36, "bar.fill.green");
        _progress.LightsUpWhenFull = true;
        _back = Shape.New<Image>("Back", "tile", this).Stretch();
        _kind = Sign("gift", "muted", _back, Align.MiddleCenter, 0, 0, width * 0.5f);
        // Taps pass through the card, so that on the chest screen they reach the area behind that
        // handles them.
        foreach (var graphic in GetInChildren<Graphic>(inactive: true)) graphic.RaycastTarget = false;
    }

    /// <summary>Shows the progress of a hero's shards towards the next step.</summary>
    private void ShowProgress(Reward reward)
    {
        int? needed = reward.IsResourceReward(ResourceCategory.Shards) && Player != null ? ResourceRewards.NeededShards(reward.Id!, Player)?.Amount : null;
        _progress.SceneObject.SetActive(needed != null);
        if (needed is not { } all) return;
        var owned = Player!.resourceProgression.GetResourceAmount(ResourceCategory.Shards, reward.Id!);
        _progress.Init(all, updateText: true);
        // The owned amount is taken to include the reward already. With 30 owned after a gain of
        // 10, the bar starts at 20 and runs to 30.
        _progress.ImmediatelySetValue(Math.Max(0, owned - reward.Amount));
        _progress.AnimateToValue(owned, delay: 0.4f);
    }
}
