using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Applies changes that are saved to the content while the game is running: rules, texts and prices. The open page shows them a second later.</summary>
/// <param name="folder">The folder with the content that is being edited.</param>
public sealed class ContentWatch(string folder)
{
    private const double SecondsBetweenLooks = 0.5;

    private string _state = ContentBuild.StateOf(folder);
    private Task<(string State, GameContent? Content, TermTable? Texts)>? _look;
    private double _lookedAt;

    /// <summary>Has to be called once a frame.</summary>
    public void Update()
    {
        if (_look is null)
        {
            if (Clock.RealNow - _lookedAt < SecondsBetweenLooks) return;
            var (known, language) = (_state, Terms.Language);
            _look = Task.Run(() => Look(known, language));
            return;
        }
        if (!_look.IsCompleted || Loader.IsLoading() || RunningBattle.IsBattleActive) return;
        var (state, content, texts) = _look.GetAwaiter().GetResult();
        (_look, _lookedAt, _state) = (null, Clock.RealNow, state);
        if (content is null || texts is null) return;
        Globals.Get().TakeContent(content);
        KalnLocalization.Languages.Take(texts);
        Globals.Get().menuSystems.FollowLanguage();
    }

    private (string, GameContent?, TermTable?) Look(string known, string language)
    {
        var state = ContentBuild.StateOf(folder);
        if (state == known) return (known, null, null);
        try
        {
            return (state, GameContent.Load(folder), ContentTexts.Read(folder, language));
        }
        // The file may be incomplete, so its next version is read again.
        catch (Exception e) when (e is AggregateException or IOException or UnauthorizedAccessException or InvalidDataException || ServerJson.IsUnreadable(e))
        {
            QMLogger.LogWarning($"The content cannot be read as it is now: {e.GetBaseException().Message}");
            return (state, null, null);
        }
    }
}
