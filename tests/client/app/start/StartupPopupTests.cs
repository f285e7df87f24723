/*
 * Starts the whole game with consents asked for and answers the startup popups by tapping. Begin
 * prepares content, languages and a player, then waits until the globals and the loader exist;
 * Until steps the world to a condition and fails if it isn't met. One test follows a new player
 * through both questions into the first battle and back to the menus, the other takes the Korean
 * branch. TrackingQuestion stands in for the system's own question and counts how often it is
 * asked.
 */
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

public class StartupPopupTests
{
    /// <summary>By taps: whoever opens the game agrees to the terms, hears what the system will ask, and is asked nothing more on later ways.</summary>
    [Fact]
    public void QuestionsComeOnceAndOneAfterTheOther()
    {
        using World world = new(new(540, 960));
        List<string> errors = [];
        // Errors logged in any frame would otherwise pass unnoticed; they are gathered with their
        // stacks and checked at the end.
        world.Logged += (kind, text, stack) => { if (kind is LogKind.Error or LogKind.Exception) errors.Add($"{text}\n{stack}"); };
        var player = Begin(world);
        TrackingQuestion question = new();
        // Possible only after Begin, which waits for the loader, and needed before the popups are
        // answered.
        Loader.Get().TrackingConsent = question;
        foreach (var answer in (string[])["UI/TermsOfServicePopup_Agree", "UI/PreConsentPopup_Continue"])
        {
            Until(world, () => Popups().Any());
            Assert.Single(Popups());
            // Loading must still be held up while a question is open, and no second popup may lie
            // beside it.
            Assert.True(Loader.IsLoading());
            world.Tap(answer);
        }
        // Somebody new goes from there into the first battle.
        Until(world, () => !Loader.IsLoading() && SceneObject.FindAll<KalnMainView>().Length > 0);
        Assert.False(player.Progression.termsOfServiceProgression.NeedsToAcceptTermsOfService(TermsOfServiceType.RegularTermsOfService));
        Assert.Equal(1, question.Requests);

        // Ends the first battle in the player's records before the way to the menus, where the
        // count must stay at one.
        player.Progression.BattleReconciliationProgression.AbortCurrentBattle();
        Loader.LoadMeta();
        Until(world, () => !Loader.IsLoading());
        Assert.Equal(1, question.Requests);
        Assert.Empty(errors);

        static IEnumerable<AStartupPopup> Popups() => SceneObject.FindAll<AStartupPopup>().Where(it => !it.IsHidden());
    }

    /// <summary>Testers go on as somebody in Korea: the terms of that country come next.</summary>
    [Fact]
    public void TestersFindTheTermsOfKorea()
    {
        using World world = new(new(540, 960));
        // A static setting; the finally block puts it back even when a check fails, so that other
        // tests don't see the button.
        BuildSettings.Current = new() { showFakeBeingKoreanButtonInTermsOfUsePopup = true };
        try
        {
            Begin(world);
            Until(world, () => Shown<TermsOfServicePopup>());
            world.Wait();
            // Exactly one active toggle of this name has to exist, or Single throws.
            EventRouter.TapAt(SceneObject.FindAll<Toggle>().Single(it => it.SceneObject.Name == "Fake being Korean in Korea" && it.ActiveAndEnabled).RectTransform.OnScreen().Center);
            world.Tap("UI/TermsOfServicePopup_Agree");
            Until(world, () => Shown<KoreanTermsOfServicePopup>());
        }
        finally
        {
            BuildSettings.Current = new();
        }

        static bool Shown<T>() where T : AStartupPopup => SceneObject.FindAll<T>().Any(it => !it.IsHidden());
    }

    private static LocalPlayer Begin(World world)
    {
        Art.ArtFamilies.Define();
        var folder = Path.GetDirectoryName(ContentFolder.Of("game"))!;
        var content = GameContent.Load(folder);
        KalnLocalization.Languages.Init(folder, "en");
        KalnLocalization.Languages.GetSupportedLanguages().ForEach(it => it.TermsOfServiceUrl = "https://localhost/terms");
        LocalPlayer player = new(content, null);
        Startup.Begin(_ => (content, player), asksForConsents: true).Play();
        // Both are needed by callers right away, and they appear only after some frames.
        Until(world, () => Globals.Get()?.userProgression != null && Loader.Get() != null);
        return player;
    }

    private static void Until(World world, Func<bool> isDone)
    {
        Beside.Wait(isDone, () => world.Step(1 / 30f));
        // Asks once more, so that a wait which ended without the condition becomes a failure here.
        Assert.True(isDone());
    }

    private sealed class TrackingQuestion : AppTrackingTransparencyManager
    {
        public int Requests;
        /// <summary>
        /// Reports the count as the status: 0 until a request was made, 1 after the first.
        /// </summary>
        public override void GetTrackingConsentStatus(Action<int>? callback) => callback?.Invoke(Requests);
        /// <summary>
        /// A request without identifiers is not counted, so a count of one also shows that they
        /// were passed.
        /// </summary>
        public override void TryRequestTrackingConsent(DeviceIdentifierTracker? identifiers) => Requests += identifiers == null ? 0 : 1;
    }
}
