namespace Kaln.Tests;

/// <summary>Now and then the player looks at each hero, item, event and quest.</summary>
public sealed partial class ProgressDiaryTests
{
    private const int MostSent = 12;

    /// <summary>Whatever the progressions answer about those whom the player has or has heard of.</summary>
    private void AskAboutAll(int round)
    {
        foreach (var feature in _questions.AskAboutAll().GroupBy(it => it.Feature))
        {
            List<string> entries = [];
            foreach (var (_, question, answer) in feature)
            {
                var before = _answers.GetValueOrDefault($"{feature.Key}.{question}");
                // Most have nothing to do with most questions.
                if (answer == before || before == null && PlayerQuestions.IsNothing(answer)) continue;
                _answers[$"{feature.Key}.{question}"] = answer;
                entries.Add($"{question}: {Describe(before, answer)}");
            }
            if (entries.Count > 0) Check($"{round} answers: {feature.Key}", entries);
        }
    }
}
