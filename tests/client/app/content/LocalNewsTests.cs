/*
 * Checks LocalNews against a server clock that is moved by whole days from the date of its single
 * post.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public class LocalNewsTests
{
    /// <summary>
    /// The day before, nothing shows. On 5 May the post is also a headline. On 13 May, past
    /// headlineUntil, it remains as a post only.
    /// </summary>
    [Theory, InlineData(-1, 0, 0), InlineData(1, 1, 1), InlineData(9, 1, 0)]
    public void NewsComeOnTheirDayAndLeaveTheFirstPageInTime(int day, int posts, int headlines)
    {
        DateTime first = new(2026, 5, 4, 0, 0, 0, DateTimeKind.Utc);
        var time = Answers.Create<ITimeSource>((operation, _) => operation == nameof(ITimeSource.GetServerTimeUtcAsDateTime) ? first.AddDays(day) : null);
        LocalNews news = new([new() { id = "spring", date = "2026-05-04", headlineUntil = "2026-05-11" }], time);
        Assert.Equal((posts, headlines), (news.GetBlogPosts().Count, news.GetHeadlines().Count));
    }
}
