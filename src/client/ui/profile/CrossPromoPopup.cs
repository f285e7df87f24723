/*
 * Decides whether an advertisement for another game is due, shows it and remembers the answer.
 * ViewCommandExecutor builds a command, whose Execute turns the age of the account into the index
 * of a promotion and opens the popup. The popup keeps that index and hands it back with the
 * answer, and the command then marks it as seen. Opening alone marks nothing.
 */
using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<CrossPromoPopup> crossPromo => field ??= Create<CrossPromoPopup>();
}

public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// Built anew on each access, so it works with the current player and configuration. Without
    /// globals the configuration is null, and Execute returns false.
    /// </summary>
    private ShowCrossPromotionPopupCommand CrossPromotion => new(menus, menus.Player.playerProgression, menus.Player.FeatureUnlocker, Globals.Get()?.globalValues.crossPromotion);

    public bool TryShowCrossPromotionPopup() => CrossPromotion.Execute();
    public void CheatShowCrossPromotionPopup() => CrossPromotion.CheatExecute();
}

/// <summary>Advertises another game to players who have played for some time. After a long absence it is shown only once.</summary>
/// <param name="config">The configuration of the advertisement; null for none.</param>
public sealed class ShowCrossPromotionPopupCommand(
    MenuSystems menus, IPlayerProgression playerProgression, IFeatureUnlocker featureUnlocker, CrossPromotionDto? config, DistributionPlatform distributionPlatform = DistributionPlatform.Desktop)
{
    /// <summary>The key of the first promotion, which had no name.</summary>
    private const string First = "drumval";

    /// <returns>Whether the popup was opened.</returns>
    public bool Execute()
    {
        if (config?.triggerAfterHours is not { } hours || GetStoreUrl() == null || playerProgression.GetCreatedAt() is not { } createdAt) return false;
        // Counts the thresholds already reached, less one. With hours 24, 72 and 168 and an
        // account 100 hours old, two are reached and the index is 1; with none reached it is -1.
        // Thresholds passed during an absence are skipped, as just this index is checked and
        // shown.
        var index = hours.Count(it => createdAt.AddHours(it) <= TimeManager.ServerTimeUtc()) - 1;
        if (index < 0 || !featureUnlocker.HasUnlockedCrossPromotion() || featureUnlocker.Has(Seen.CrossPromotion, [GetMark(config, index)])) return false;
        Show(config, index);
        return true;
    }

    public void CheatExecute() => Show(config ?? new() { assetBundleName = First }, 0);

    private void Show(CrossPromotionDto promotion, int index)
    {
        menus.crossPromo.Get()!.Show(Accept, Mark, promotion, index);

        void Mark(int shown) => featureUnlocker.TryMark(Seen.CrossPromotion, [GetMark(promotion, shown)]);

        void Accept(int shown)
        {
            Mark(shown);
            // Checked again, since CheatExecute can open the popup without any store address. The
            // mark is already set by then.
            if (GetStoreUrl() is { } url) menus.viewCommandExecutor.OpenUrl(url);
        }
    }

    /// <summary>
    /// For index 1 the first promotion gives "1", and one named "abc" gives "abc_1". Marks are
    /// compared in this form, so changing it would make promotions already seen count as new.
    /// </summary>
    private static string GetMark(CrossPromotionDto promotion, int index) => promotion.assetBundleName == First ? $"{index}" : $"{promotion.assetBundleName}_{index}";

    /// <returns>Null when the other game is not available on this platform.</returns>
    private string? GetStoreUrl() => distributionPlatform switch
    {
        DistributionPlatform.AppleAppStore => config?.appleAppStoreUrl, DistributionPlatform.GooglePlayStore => config?.googlePlayStoreUrl,
        DistributionPlatform.SamsungGalaxyStore => config?.samsungGalaxyStoreUrl, _ => null,
    };
}

/// <summary>An advertisement for another game. It closes after any answer.</summary>
public sealed class CrossPromoPopup : PanelPopup
{
    private Action<int>? _onAccept, _onDismiss;
    private int _crossPromotionIndex;
    private TextLabel _headline = null!, _subheadline = null!, _body = null!, _button = null!;

    public void Show(Action<int>? onAccept, Action<int>? onDismiss, CrossPromotionDto crossPromotionConfig, int crossPromotionIndex)
    {
        (_onAccept, _onDismiss, _crossPromotionIndex) = (onAccept, onDismiss, crossPromotionIndex);
        var name = crossPromotionConfig.assetBundleName ?? "";
        _headline.Say(KalnLocalization.CrossPromotion.Headline, name);
        _subheadline.Say(KalnLocalization.CrossPromotion.Subheadline, name);
        _body.Say(KalnLocalization.CrossPromotion.Body, name);
        _button.Say(KalnLocalization.CrossPromotion.Button, name);
        AnimateShow();
    }

    /// <summary>
    /// Reports the dismissal before closing; the callback gets the index from the last Show.
    /// </summary>
    public override void HandleOnCloseTapped()
    {
        _onDismiss?.Invoke(_crossPromotionIndex);
        base.HandleOnCloseTapped();
    }

    protected override void Build()
    {
        _headline = Text("", "title.center", Body);
        _subheadline = Text("", "heading.center", Body);
        _body = Text("", "body.center", Body);
        var accept = Act("", "button.primary", Body, HandleOnAcceptTapped).Main();
        accept.SceneObject.Name = "Accept";
        // The button is created without a text, so its label is kept for Show to fill in.
        _button = accept.GetInChildren<TextLabel>(inactive: true)[0];
    }

    private void HandleOnAcceptTapped()
    {
        _onAccept?.Invoke(_crossPromotionIndex);
        // Calls the base method on purpose: the override in this class would also run _onDismiss,
        // and accepting would be reported as a dismissal too.
        base.HandleOnCloseTapped();
    }
}
