/*
 * Checks the order in which PriorityQueue gives out its entries, including ties, extreme
 * priorities and removals from the middle. The tests fill a queue and empty it through DequeueAll,
 * which joins the items into a string that is easy to compare.
 */
namespace KalnCore.Tests;

public class PriorityQueueTests
{
    private static string DequeueAll(PriorityQueue<char> queue)
    {
        string items = "";
        while (queue.Count > 0)
        {
            // Peek must name the entry that Dequeue then takes, so both are compared at each step.
            char next = queue.Peek();
            Assert.Equal(next, queue.Dequeue());
            items += next;
        }
        return items;
    }

    /// <summary>Path choice depends on the order of equal entries.</summary>
    [Theory]
    [InlineData(true, "xyz", new long[] { 1, 1, 1 }, "xzy")]
    [InlineData(true, "abcd", new long[] { 1, 1, 1, 1 }, "adcb")]
    [InlineData(true, "abc", new long[] { 5, 1, 3 }, "bca")]
    [InlineData(false, "abc", new long[] { 5, 1, 3 }, "acb")]
    [InlineData(true, "abc", new long[] { long.MaxValue, long.MinValue, 0 }, "bca")]
    public void OrderOfItems(bool lowerFirst, string items, long[] priorities, string expected)
    {
        // Equal priorities don't come out first in, first out. With x, y, z the last entry z takes
        // the root once x is gone and isn't swapped with its equal y, which gives xzy. The extreme
        // values catch a comparison by subtraction: long.MaxValue - long.MinValue wraps to -1.
        var queue = new PriorityQueue<char>(lowerFirst);
        for (int i = 0; i < items.Length; i++) queue.Enqueue(items[i], priorities[i]);
        Assert.Equal(expected, DequeueAll(queue));
    }

    [Fact]
    public void RemovingKeepsTheOrderOfTheRest()
    {
        const string letters = "abcdefghijklmno";
        foreach (char removed in letters)
        {
            var queue = new PriorityQueue<char>(true);
            // The heap a0 b7 c1 ... has leaves of one branch above inner entries of another.
            int[] priorities = [0, 7, 1, 8, 9, 2, 3, 10, 11, 12, 13, 4, 5, 6, 14];
            // The priorities already form a heap in this order: l at index 11 has 4, more than the
            // 2 of its parent at index 5, but less than the 7 of b at index 1.
            for (int i = 0; i < letters.Length; i++) queue.Enqueue(letters[i], priorities[i]);
            queue.Remove(removed);
            // This item was never queued, so removing it must change nothing.
            queue.Remove('?');
            var expected = letters.Where(letter => letter != removed).OrderBy(letter => priorities[letters.IndexOf(letter)]);
            Assert.Equal(string.Concat(expected), DequeueAll(queue));
        }
    }

    [Fact]
    public void ListsItsItems()
    {
        var queue = new PriorityQueue<char>(true);
        // With nothing to list the answer is null, not an empty list; the same holds below for a
        // priority without entries.
        Assert.Null(queue.GetAllElements());
        queue.Enqueue('a', 2);
        queue.Enqueue('b', 1);
        queue.Enqueue('c', 2);
        Assert.Equal(['b', 'a', 'c'], queue.GetAllElements());
        Assert.Equal(['a', 'c'], queue.GetElementsWithPriority(2));
        Assert.Null(queue.GetElementsWithPriority(3));
    }
}
